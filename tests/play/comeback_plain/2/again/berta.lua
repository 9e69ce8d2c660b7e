-- She comes back, and the fight still runs.
login()
press("TishiSelect(Clone)/Root/OK")
local ended = ending()
fight()
call("PlayerControllerManager.On_JoystickLeftMove", own(), {x = -0.3, y = 1})
waitfor(ended)
log("result " .. ended())
quit(0)
