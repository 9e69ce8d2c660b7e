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
press("ZhuChengUI(Clone)/mJJCImg/mJJCBtn")
press("RoomList-new(Clone)/CreateBtn")

local result
hotfix("ServerEventListener.ShowFightResult", function(settlement)
  result = settlement.cnt1 .. ":" .. settlement.cnt2 .. " " .. settlement.results
  original(settlement)
end)
for _, choice in ipairs({
  {row = "Mode7", name = "运输大战", plates = "NormalName"},
  {row = "Mode5", name = "推塔", plates = "NormalName"},
  {row = "Mode3", name = "目标击败", plates = "LuanDouName"},
}) do
  press(room .. "ModeBtn")
  press(room .. "ModelSelect/Bg/Content/" .. choice.row)
  waitfor(function() return find(windows .. room .. "ModeBtn/Name"):text() == choice.name end, 20)
  for _, plate in ipairs({2, 4}) do
    waitfor(function() return shown(room .. choice.plates .. "/Plate" .. plate .. "/Ready") end, 120)
  end
  wait(1)
  result = nil
  press(room .. "GameStartBtn")
  waitfor(function() return result end, 300)
  log("result " .. choice.name .. " " .. result)
  wait(5)
  call("FightResult3C.ExitToRoom")
  waitfor(function() return shown(room .. "GameStartBtn") end, 120)
  wait(1)
end
quit(0)
