-- Whatever he broke off: he is in the lobby, and has his name.
local windows = "Canvas/UIParent/"
waitfor(function() return find(windows .. "login(Clone)/Center/SwitchNumBg/FastRegister") end, 120)
wait(1)
find(windows .. "login(Clone)/Center/SwitchNumBg/FastRegister"):click()
waitfor(function() return find(windows .. "ZhuChengUI(Clone)/Role/Name") end, 120)
wait(1)
assert(find(windows .. "ZhuChengUI(Clone)/Role/Name"):text() ~= "", "no name")
quit(0)
