-- Berta comes back, and the fight still runs.
login()
press("TishiSelect(Clone)/Root/OK")

local ended = ending()
fight()
local own = call("FightCache.MainPlayer")
while not ended() do
  call("PlayerControllerManager.On_JoystickLeftMove", own, {x = -0.3, y = 1})
  wait(2)
  if not ended() then shot("fight.png") end
end
log("result " .. ended())
wait(6)  -- the last shots land while the banner stands
log("ink " .. call("PaintText.Sample", 1))
wait(2)
shot("result.png")
quit(0)
