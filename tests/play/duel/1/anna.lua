-- Anna opens a room, waits for Berta and the robots, and they fight until the time is up.
-- Berta has a seat and is ready, and so is a robot at least.
local function isComplete()
  local ready, guests = 0, 0
  for seat = 2, 8 do
    local plate = windows .. "RoomInfo(Clone)/NormalName/Plate" .. seat
    if find(plate .. "/Ready") and find(plate .. "/Ready"):shown() then
      ready = ready + 1
      if find(plate .. "/Name"):text():find("游客") then guests = guests + 1 end
    end
  end
  return ready > 1 and guests > 0
end
register()
press("ZhuChengUI(Clone)/mJJCImg/mRoomBtn")
press("RoomList-new(Clone)/CreateBtn")
waitfor(isComplete)
start("RoomInfo(Clone)/", "GameStartBtn")

local ended = ending()
fight()
local own = call("FightCache.MainPlayer")
local function run(rounds)
  for _ = 1, rounds do
    if ended() then return end
    call("PlayerControllerManager.On_JoystickLeftMove", own, {x = 0, y = 1})
    wait(1.5)
    call("PlayerControllerManager.PlayerJump", own)
    call("PlayerControllerManager.On_JoystickLeftMove", own, {x = 1, y = 0.2})
    wait(1)
  end
end
run(3)
-- She falls into the water, and fights again after eight and a half seconds, and what is on its way between here and the server.
local fire = windows .. "fightpanel(Clone)/FightButton"
local away = 0
local falls = true
hotfix("RPCPlayerManager.LeftStart", function(self, way)
  if falls then call("RPCPlayerManager.FaillingToWater", self) end
  falls = false
  original(self, way)
end)
call("PlayerControllerManager.On_JoystickLeftMove", own, {x = 0, y = 1})
waitfor(function() return not find(fire):shown() end)
while not find(fire):shown() do
  wait(0.1)
  away = away + 0.1
end
log("away " .. away)
assert(away < 10, "it takes long to be back")
-- For ten seconds there is no network.
hotfix("ServerReferee.IsSilent", function() return true end)
hotfix("BaseFightLinkClient.ConnectToFightLinkServer", function() end)
wait(10)
shot("lost.png")
hotfix("ServerReferee.IsSilent", nil)
hotfix("BaseFightLinkClient.ConnectToFightLinkServer", nil)
wait(5)
shot("back.png")
run(100)
log("result " .. ended())
wait(6)  -- the last shots land while the banner stands
log("ink " .. call("PaintText.Sample", 1))
wait(2)
shot("result.png")
quit(0)
