-- What the stories do again and again. Each word ends with a tail call, so that what waits in vain names the story's line.
windows = "Canvas/UIParent/"

function shown(path)
  local node = find(windows .. path)
  return node and node:shown() and node
end
-- If a player could now.
function click(path)
  local node = shown(path)
  if node and node:free() then node:click() end
end
function there(path, limit) return waitfor(function() return shown(path) end, limit) end
function press(path, limit) return tap(windows .. path, limit) end
function expect(path, text)
  return waitfor(function() return shown(path) and shown(path):text() == text end)
end

-- A guest with a new character.
function register()
  press("login(Clone)/Center/SwitchNumBg/FastRegister")
  return press("createcharacterui(Clone)/SureBtn")
end
function enter()
  register()
  return there("ZhuChengUI(Clone)/Role")
end
-- The same guest again. Where the desktop keeps secrets, his account is remembered.
function login()
  local remembered, guest = "login(Clone)/Center/LoginBg/Login", "login(Clone)/Center/SwitchNumBg/FastRegister"
  waitfor(function() return shown(remembered) or shown(guest) end)
  return press(shown(remembered) and remembered or guest)
end

-- Everybody has to be ready, and somebody may come just now.
function start(room, button)
  there(room .. button)
  wait(1)
  return waitfor(function()
    if shown(room .. "MarryTime") or not shown(room .. button) then return true end
    click(room .. button)
  end)
end
function fight(seconds)
  waitfor(function() return call("ScenesManager.SGameStaue") > 0 end)  -- it may be over before a busy machine sees it
  if seconds then return call("Fight.EndIn", seconds) end
end
-- Gives a function that says how this fight ended, once it has.
function ending()
  local result
  hotfix("ServerEventListener.ShowFightResult", function(settlement)
    result = settlement.cnt1 .. ":" .. settlement.cnt2 .. " " .. settlement.results
    original(settlement)
  end)
  return function() return result end
end
-- Through the pages after a fight, one 继续 after the other.
local pages = {"fightresult(Clone)/Back", "fightresultcj(Clone)/Sure", "rankfightresultexp(Clone)/Back",
  "fightresultexp(Clone)/Back", "fightresultlist(Clone)/SureBtn", "ldfightresultlist(Clone)/Back"}
function after(path)
  return waitfor(function()
    for _, page in ipairs(pages) do click(page) end
    return shown(path)
  end)
end
-- First the lobby tells what is new: a poster, the day's modes, what the level opened, the camps.
local news = {"AdPoster(Clone)/Close", "EverydayRModel(Clone)/Panel/Close", "CampMatchJoin(Clone)/Back",
  "ZJBoxOpen(Clone)/Panel/Close"}
local function close_news()
  local closed
  for _, path in ipairs(news) do
    if shown(path) then
      click(path)
      closed = true
    end
  end
  return closed
end
function hear()
  local calm = 0
  while calm < 9 do
    wait(1)
    calm = not close_news() and call("FunctionOpenData.Next") == 1000 and calm + 1 or 0
  end
end
-- A friend asks him along between all that.
function accept()
  local question = "TishiSelect(Clone)/Root/OK"
  waitfor(function()
    close_news()
    return shown(question)
  end)
  return press(question)
end
