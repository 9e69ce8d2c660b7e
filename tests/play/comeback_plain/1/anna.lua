-- Anna and Berta fight, and Berta is away for a while.
local ended = ending()
lead(1, "NormalName")
waitfor(ended)
log("result " .. ended())
quit(0)
