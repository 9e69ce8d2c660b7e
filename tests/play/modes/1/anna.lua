-- Anna opens a room, and fights with Berta and the robots in several ways that she chooses in its menu.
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
waitfor(function() return shown("ZhuChengUI(Clone)/Role") end, 120)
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
-- Where her friend and the first robot stand; nobody else passes levels with them.
for _, choice in ipairs({
  {style = 1107, name = "运输大战", plates = {"NormalName/Plate2", "NormalName/Plate4"}},
  {style = 1102, name = "推塔", plates = {"NormalName/Plate2", "NormalName/Plate4"}},
  {style = 4, name = "目标击败", plates = {"LuanDouName/Plate2", "LuanDouName/Plate4"}},
  {style = 1104, name = "PVE副本", plates = {"NormalName/Plate3"}},
}) do
  press(room .. "ModeBtn")
  press("ModeMenu(Clone)/Bg/Close")
  call("RoomInfoUI.ChangeMode", find(windows .. "RoomInfo(Clone)"), choice.style)
  waitfor(function() return find(windows .. room .. "ModeBtn/Name"):text() == choice.name end, 20)
  for _, plate in ipairs(choice.plates) do
    waitfor(function() return shown(room .. plate .. "/Ready") end, 120)
  end
  wait(1)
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
  waitfor(function() return shown(room .. "GameStartBtn") end, 120)
  wait(1)
end
quit(0)
