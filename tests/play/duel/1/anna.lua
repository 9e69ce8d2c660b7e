-- Anna opens a room, waits for Berta and the robots, and they fight until the time is up.
local windows = "Canvas/UIParent/"
local function press(path)
  waitfor(function() return find(windows .. path) and find(windows .. path):shown() end, 120)
  wait(0.6)
  find(windows .. path):click()
end
local function there(path)
  waitfor(function() return find(windows .. path) and find(windows .. path):shown() end, 120)
end
press("login(Clone)/Center/SwitchNumBg/FastRegister")
press("createcharacterui(Clone)/SureBtn")
press("ZhuChengUI(Clone)/mJJCImg/mRoomBtn")
press("RoomList-new(Clone)/CreateBtn")
-- Robots come meanwhile, too.
waitfor(function()
  for seat = 2, 8 do
    local name = find(windows .. "RoomInfo(Clone)/NormalName/Plate" .. seat .. "/Name")
    if name and name:shown() and name:text():find("游客") then return true end
  end
end, 300)
there("RoomInfo(Clone)/NormalName/Plate2/Ready")
there("RoomInfo(Clone)/NormalName/Plate4/Ready")
wait(1)
press("RoomInfo(Clone)/GameStartBtn")

local result
hotfix("ServerEventListener.ShowFightResult", function(settlement)
  result = settlement.cnt1 .. ":" .. settlement.cnt2 .. " " .. settlement.results
  original(settlement)
end)
waitfor(function() return call("ScenesManager.SGameStaue") == 1 end, 300)
local own = call("FightCache.MainPlayer")
local function run(rounds)
  for _ = 1, rounds do
    if result then return end
    call("PlayerControllerManager.On_JoystickLeftMove", own, {x = 0, y = 1})
    wait(1.5)
    call("PlayerControllerManager.PlayerJump", own)
    call("PlayerControllerManager.On_JoystickLeftMove", own, {x = 1, y = 0.2})
    wait(1)
  end
end
run(3)
-- For ten seconds there is no network.
hotfix("ServerReferee.IsSilent", function() return true end)
hotfix("FightLinkClient2.Begin", function() end)
wait(10)
shot("lost.png")
hotfix("ServerReferee.IsSilent", nil)
hotfix("FightLinkClient2.Begin", nil)
wait(5)
shot("back.png")
run(100)
log("result " .. result)
wait(2)
log("ink " .. call("PaintText.Sample", 4))
wait(2)
shot("result.png")
quit(0)
