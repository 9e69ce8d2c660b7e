-- Somebody who knows his way goes into battle with his team: a match, a fight, its settlement, and then he stands among his team again.
local windows = "Canvas/UIParent/"
local function there(path, limit)
  waitfor(function() return find(windows .. path) and find(windows .. path):shown() end, limit or 120)
end
local function press(path, limit) tap(windows .. path, limit) end
-- Through the pages after a fight, one 继续 after the other.
local pages = {"fightresult(Clone)/Back", "fightresultcj(Clone)/Sure", "rankfightresultexp(Clone)/Back",
  "fightresultexp(Clone)/Back", "fightresultlist(Clone)/SureBtn", "ldfightresultlist(Clone)/Back"}
local function after(path)
  waitfor(function()
    for _, page in ipairs(pages) do
      local button = find(windows .. page)
      if button and button:free() then button:click() end
    end
    return find(windows .. path) and find(windows .. path):shown()
  end, 120)
end
-- Everybody has to be ready, and somebody may come just now.
local function start(room, button)
  there(room .. button)
  wait(1)
  waitfor(function()
    if find(windows .. room .. "MarryTime"):shown() then return true end
    find(windows .. room .. button):click()
  end, 60)
end
local function fight(seconds)
  waitfor(function() return call("ScenesManager.SGameStaue") == 1 end, 180)
  call("Fight.EndIn", seconds)
end
-- First the lobby tells what is new: what the level opened, a poster, the day's modes, the camps.
local news = {"AdPoster(Clone)/Close", "EverydayRModel(Clone)/Panel/Close", "CampMatchJoin(Clone)/Back",
  "ZJBoxOpen(Clone)/Panel/Close"}
local function hear()
  there("ZhuChengUI(Clone)/Role")
  local calm = 0
  while calm < 9 do
    wait(1)
    calm = call("FunctionOpenData.Next") == 1000 and calm + 1 or 0
    for _, path in ipairs(news) do
      local button = find(windows .. path)
      if button and button:shown() then
        button:click()
        calm = 0
      end
    end
  end
end
press("login(Clone)/Center/SwitchNumBg/FastRegister")
press("createcharacterui(Clone)/SureBtn")
hear()
press("ZhuChengUI(Clone)/mJJCImg/mModeBtn")
there("FightModeSel(Clone)/Panel/Close")
wait(0.8)
press("FightModeSel(Clone)/Panel/Close")
press("ZhuChengUI(Clone)/mJJCImg/mJJCBtn")
local team = "MatchRoom(Clone)/"
there(team .. "GameStartBtn")
-- Somebody joins him before long.
wait(5)
wait(4)
press(team .. "mEditeBtn")
wait(0.5)
press(team .. "Edit/Panel/Close")
press(team .. "mModeBtn")
there("ModeMenu(Clone)/Bg/Close")
wait(0.6)
press("ModeMenu(Clone)/Bg/Close")
start(team, "GameStartBtn")
fight(3)
after(team .. "GameStartBtn")
wait(2)
press(team .. "Back")
there("ZhuChengUI(Clone)/Role")
quit(0)
