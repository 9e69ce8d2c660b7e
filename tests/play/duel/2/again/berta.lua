-- Berta comes back, and the fight still runs.
local windows = "Canvas/UIParent/"
local function shown(path) return find(windows .. path) and find(windows .. path):shown() end
local remembered, guest = "login(Clone)/Center/LoginBg/Login", "login(Clone)/Center/SwitchNumBg/FastRegister"
waitfor(function() return shown(remembered) or shown(guest) end, 120)
wait(0.6)
find(windows .. (shown(remembered) and remembered or guest)):click()
waitfor(function() return shown("TishiSelect(Clone)/Root/OK") end, 120)
wait(0.6)
find(windows .. "TishiSelect(Clone)/Root/OK"):click()

local result
hotfix("ServerEventListener.ShowFightResult", function(settlement)
  result = settlement.cnt1 .. ":" .. settlement.cnt2 .. " " .. settlement.results
  original(settlement)
end)
waitfor(function() return call("ScenesManager.SGameStaue") == 1 end, 300)
local own = call("FightCache.MainPlayer")
while not result do
  call("PlayerControllerManager.On_JoystickLeftMove", own, {x = -0.3, y = 1})
  wait(2)
  if not result then shot("fight.png") end
end
log("result " .. result)
wait(2)
log("ink " .. call("PaintText.Sample", 1))
wait(2)
shot("result.png")
quit(0)
