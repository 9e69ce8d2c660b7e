-- Everybody against everybody: a room for a brawl fills with robots, and one of them may win.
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
local function fight(seconds)
  waitfor(function() return call("ScenesManager.SGameStaue") == 1 end, 180)
  call("Fight.EndIn", seconds)
end
press("login(Clone)/Center/SwitchNumBg/FastRegister")
press("createcharacterui(Clone)/SureBtn")
there("ZhuChengUI(Clone)/Role")
wait(2)
call("LuanDouGameList.Show", 3)
press("RoomList-new(Clone)/CreateBtn")
there("RoomInfo(Clone)/LuanDouName")
wait(1)
press("RoomInfo(Clone)/LuanDouName/Free4")
there("RoomInfo(Clone)/LuanDouName/Plate4")
wait(1.5)
press("RoomInfo(Clone)/GameStartBtn")
fight(8)
wait(6)
waitfor(function() return find(windows .. "dldfinishui(Clone)") end, 60)
wait(3)
call("FightCache.LeaveFight")
there("ZhuChengUI(Clone)/Role")
quit(0)
