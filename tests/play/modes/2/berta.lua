-- Berta joins Anna's room, and fights as Anna likes.
local windows = "Canvas/UIParent/"
local room = "RoomInfo(Clone)/"
local function shown(path)
  return find(windows .. path) and find(windows .. path):shown()
end
local function press(path)
  waitfor(function() return shown(path) end, 120)
  wait(0.6)
  find(windows .. path):click()
end
press("login(Clone)/Center/SwitchNumBg/FastRegister")
press("createcharacterui(Clone)/SureBtn")
press("ZhuChengUI(Clone)/mJJCImg/mJJCBtn")
waitfor(function() return find(windows .. "RoomList-new(Clone)") end, 120)
while not find(windows .. "RoomInfo(Clone)") do
  wait(2)
  if find(windows .. "RoomList-new(Clone)") and not find(windows .. "RoomInfo(Clone)") then
    call("GameRoomList.OnClickFastJoin", find(windows .. "RoomList-new(Clone)"))
    wait(2)
  end
end

local result
hotfix("ServerEventListener.ShowFightResult", function(settlement)
  result = settlement.cnt1 .. ":" .. settlement.cnt2 .. " " .. settlement.results
  original(settlement)
end)
for _ = 1, 3 do
  waitfor(function() return shown(room .. "GameStartBtn") end, 120)
  wait(1)
  if not shown(room .. "NormalName/Plate2/Ready") and not shown(room .. "LuanDouName/Plate2/Ready") then press(room .. "GameStartBtn") end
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
