-- A player closes the game on the safe island.
enter()
hear()
press("ZhuChengUI(Clone)/RightButtom/mDaTaoShaBtn")
press("dtsmodelselectui(Clone)/Solo")
press("dtsroomreadyui(Clone)/Start")
waitfor(on_island)
quit(0)
