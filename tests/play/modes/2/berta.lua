-- Berta joins Anna's room, and fights as Anna likes.
local room = "RoomInfo(Clone)/"
enter()
wait(0.5)
press("ZhuChengUI(Clone)/mJJCImg/mRoomBtn")
-- Without one that waits, the quick way would give her a room of her own.
local first = windows .. "RoomList-new(Clone)/Panel/List/Viewport/Content/00"
waitfor(function() return find(first) and find(first .. "/State"):text() == "等待开始" end, 300)
tap(first)
there(room .. "GameStartBtn/ReadyBtn")

local result
hotfix("ServerEventListener.ShowFightResult", function(settlement)
  result = settlement.cnt1 .. ":" .. settlement.cnt2 .. " " .. settlement.results
  original(settlement)
end)
for _ = 1, 4 do
  there(room .. "GameStartBtn")
  wait(1)
  if shown(room .. "GameStartBtn/ReadyBtn") then press(room .. "GameStartBtn") end
  local style
  waitfor(function()
    if shown(room .. "ModeBtn") then style = find(windows .. room .. "ModeBtn/Name"):text() end
    return find(windows .. "fightpanel(Clone)")
  end, 200)
  waitfor(function() return result end, 300)
  log("result " .. style .. " " .. result)
  result = nil
  wait(5)
  call("FightResult3C.ExitToRoom")
end
quit(0)
