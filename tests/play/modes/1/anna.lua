-- Anna opens a room, and fights with Berta and the robots in several ways that she chooses in its menu.
local room = "RoomInfo(Clone)/"
enter()
wait(0.5)
press("ZhuChengUI(Clone)/mJJCImg/mRoomBtn")
press("RoomList-new(Clone)/CreateBtn")
-- Robots come meanwhile, too.
local function hasFriend()
  for seat = 2, 8 do
    local plate = room .. "NormalName/Plate" .. seat
    if shown(plate) and find(windows .. plate .. "/Name"):text():find("游客") then return true end
  end
end
waitfor(hasFriend, 300)

local result
hotfix("ServerEventListener.ShowFightResult", function(settlement)
  result = settlement.cnt1 .. ":" .. settlement.cnt2 .. " " .. settlement.results
  original(settlement)
end)
-- Her friend is ready, and so are as many as she wants.
local function isComplete(plates, wanted)
  local ready, friends = 0, 0
  for seat = 2, 8 do
    local plate = room .. plates .. "/Plate" .. seat
    if shown(plate .. "/Ready") then
      ready = ready + 1
      if find(windows .. plate .. "/Name"):text():find("游客") then friends = friends + 1 end
    end
  end
  return ready >= wanted and friends > 0
end
for _, choice in ipairs({
  {style = 1107, name = "运输大战", names = "NormalName"},
  {style = 1102, name = "推塔", names = "NormalName"},
  {style = 4, name = "目标击败", names = "LuanDouName"},
  {style = 1104, name = "PVE副本", names = "NormalName"},
}) do
  press(room .. "ModeBtn")
  press("ModeMenu(Clone)/Bg/Close")
  call("RoomInfoUI.ChangeMode", find(windows .. "RoomInfo(Clone)"), choice.style)
  waitfor(function() return find(windows .. room .. "ModeBtn/Name"):text() == choice.name end, 120)
  waitfor(function() return isComplete(choice.names, choice.style == 1104 and 1 or 2) end, 120)
  result = nil
  press(room .. "GameStartBtn")
  if choice.style == 1104 then
    local level = "Programs/Monster01/Things/Level"
    waitfor(function() return find(windows .. "fightpanel(Clone)") and find(level) and find(level):shown() end, 200)
    wait(2)
    call("LevelController.Pass", find(level))
  end
  waitfor(function() return result end, 300)
  log("result " .. choice.name .. " " .. result)
  if choice.style == 4 then wait(5) else press("fightresult(Clone)/Back") end
  wait(1)
  call("FightResult3C.ExitToRoom")
  there(room .. "GameStartBtn")
  wait(1)
end
quit(0)
