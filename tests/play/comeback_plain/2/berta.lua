-- In the middle of the fight Berta's client ends.
follow()
call("PlayerControllerManager.On_JoystickLeftMove", own(), {x = -0.3, y = 1})
wait(3)
quit(0)
