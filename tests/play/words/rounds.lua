-- Two play several rounds in one room, with the robots that come: one chooses what about, the other one follows. Only
-- the fights take their time.
local room = "RoomInfo(Clone)/"
local function rooms()
  -- What a level opens would be introduced in the lobby, between two rounds.
  hotfix("ZhuChengUI.CheckLeaveRoomToGuide", function() return false end)
  hurry(4)
  enter()
  wait(0.5)
  return press("ZhuChengUI(Clone)/mJJCImg/mRoomBtn")
end
-- The friend is ready, and so are as many as are wanted.
local function is_complete(plates, wanted)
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
local function play(round, ended, act)
  waitfor(function() return find(windows .. "fightpanel(Clone)") end)
  hurry(1)
  if act then act() end
  waitfor(ended)
  log("result " .. round .. " " .. ended())
  return hurry(4)
end

-- Each with its number and name, how many have to be ready, and what to do in it.
function lead_rounds(ways)
  rooms()
  press("RoomList-new(Clone)/CreateBtn")
  for round, way in ipairs(ways) do
    press(room .. "ModeBtn")
    press("ModelSelect(Clone)/Bg/Close")
    call("RoomInfoUI.ChangeMode", find(windows .. "RoomInfo(Clone)"), way.style)
    waitfor(function() return find(windows .. room .. "ModeBtn/Name"):text() == way.name end)
    waitfor(function() return is_complete(way.isBrawl and "LuanDouName" or "NormalName", way.ready or 2) end)
    local ended = ending()
    start(room, "GameStartBtn")
    play(round, ended, way.act)
    if way.isBrawl then wait(5) else press("fightresult(Clone)/Back") end
    wait(1)
    call("FightResult3C.ExitToRoom")
    there(room .. "GameStartBtn")
    wait(1)
  end
end
function follow_rounds(count)
  rooms()
  -- Without one that waits, the quick way would lead to a room of one's own.
  local first = windows .. "RoomList-new(Clone)/Panel/List/Viewport/Content/00"
  waitfor(function() return find(first) and find(first .. "/GameState/state"):text() == "等待开始" end)
  tap(first)
  for round = 1, count do
    there(room .. "GameStartBtn/ReadyBtn")  -- nothing begins before he is back
    waitfor(function()
      if shown(room .. "GameStartBtn/ReadyBtn") then
        click(room .. "GameStartBtn")
        wait(1)
      end
      return find(windows .. "fightpanel(Clone)")
    end)
    play(round, ending())
    wait(5)
    call("FightResult3C.ExitToRoom")
  end
end
