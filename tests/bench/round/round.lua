-- One round through the game. The log tells how long each way took, and frames and memory after it.
local function goes(what, ready)
  log("to " .. what)
  waitfor(ready, 120)
  log("there: " .. what)
  frames()
end
local function measure(what)
  log("memory after " .. what .. ": " .. find("Canvas/ShowFPS/Window/Memory"):text() .. ", " .. frames())
end
local function is_shown(path)
  return function() return shown(path) end
end

register()
goes("the lobby", is_shown("ZhuChengUI(Clone)/Role"))
wait(5)
measure("the lobby")

for _, window in ipairs({
  {"ShopUI2", "ShopUI2", "Back"},
  {"BagUI3", "BagUI3", "TopRight/Back"},
  {"GuildListUI", "GuildList", "Back"},
  {"ActivityUI", "ActivityUI", "Back"},
  {"AchieveUI2", "AchieveUI2", "Back"},
}) do
  local screen, node, back = table.unpack(window)
  for _ = 1, 2 do
    call("Screens.Open", screen)
    goes(screen, is_shown(node .. "(Clone)"))
    wait(2)
    measure(screen)
    press(node .. "(Clone)/" .. back)
    wait(1)
  end
end

press("ZhuChengUI(Clone)/Chat/City")
goes("the square", is_shown("Zhucheng(Clone)/Back"))
wait(5)
measure("the square")
press("Zhucheng(Clone)/Back")
goes("the lobby", is_shown("ZhuChengUI(Clone)/Role"))

for round = 1, 2 do
  press("ZhuChengUI(Clone)/mJJCImg/mRoomBtn")
  press("RoomList-new(Clone)/CreateBtn")
  start("RoomInfo(Clone)/", "GameStartBtn")  -- once robots have come
  goes("fight " .. round, function() return call("ScenesManager.SGameStaue") == 1 end)
  call("AutoPlay.Play")
  wait(40)
  measure("fight " .. round)
  key(27)  -- Esc
  press("FightMenu(Clone)/Panel/Leave")
  press("TishiSelect(Clone)/Root/OK")
  goes("the lobby", is_shown("ZhuChengUI(Clone)/Role"))
  wait(5)
  measure("the lobby")
end
quit(0)
