-- A player closes the game on the safe island.
enter()
hear()
press("ZhuChengUI(Clone)/RightButtom/mDaTaoShaBtn")
press("dtsmodelselectui(Clone)/Solo")
press("dtsroomreadyui(Clone)/Start")
waitfor(function() return call("MapAction.IsOnSafeIsland") and call("ScenesManager.SGameStaue") == 1 end, 240)
quit(0)
