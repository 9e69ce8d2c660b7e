-- Berta comes back, and the fight still runs.
login()
press("TishiSelect(Clone)/Root/OK")

local result
hotfix("ServerEventListener.ShowFightResult", function(settlement)
  result = settlement.cnt1 .. ":" .. settlement.cnt2 .. " " .. settlement.results
  original(settlement)
end)
fight()
local own = call("FightCache.MainPlayer")
while not result do
  call("PlayerControllerManager.On_JoystickLeftMove", own, {x = -0.3, y = 1})
  wait(2)
  if not result then shot("fight.png") end
end
log("result " .. result)
wait(6)  -- the last shots land while the banner stands
log("ink " .. call("PaintText.Sample", 1))
wait(2)
shot("result.png")
quit(0)
