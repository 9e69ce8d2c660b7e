-- Berta joins Anna's room, and fights as Anna likes.
local windows = "Canvas/UIParent/"
local room = "RoomInfo(Clone)/"
local function shown(path)
  return find(windows .. path) and find(windows .. path):shown()
end
local function press(path, limit) tap(windows .. path, limit) end
press("login(Clone)/Center/SwitchNumBg/FastRegister")
press("createcharacterui(Clone)/SureBtn")
waitfor(function() return shown("ZhuChengUI(Clone)/Role") end, 120)
wait(0.5)
press("ZhuChengUI(Clone)/mJJCImg/mRoomBtn")
-- Without one that waits, the quick way would give her a room of her own.
local first = windows .. "RoomList-new(Clone)/Panel/List/Viewport/Content/00"
waitfor(function() return find(first) and find(first .. "/State"):text() == "等待开始" end, 300)
find(first):click()
waitfor(function() return shown(room .. "GameStartBtn/ReadyBtn") end, 120)

local result
hotfix("ServerEventListener.ShowFightResult", function(settlement)
  result = settlement.cnt1 .. ":" .. settlement.cnt2 .. " " .. settlement.results
  original(settlement)
end)
for _ = 1, 4 do
  waitfor(function() return shown(room .. "GameStartBtn") end, 120)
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
