-- Berta accepts, gets ready, and lands beside Anna.
local windows = "Canvas/UIParent/"
local function there(path, limit)
  waitfor(function() return find(windows .. path) and find(windows .. path):shown() end, limit or 120)
end
local function press(path, limit) tap(windows .. path, limit) end
press("login(Clone)/Center/SwitchNumBg/FastRegister")
press("createcharacterui(Clone)/SureBtn")
there("ZhuChengUI(Clone)/Role")
press("TishiSelect(Clone)/Root/OK", 200)
press("MatchRoom(Clone)/GameStartBtn")
waitfor(function() return call("ScenesManager.SGameStaue") == 1 end, 300)
wait(4)
shot("landed.png")
there("dtsfightresult2(Clone)", 120)
wait(2)
shot("result.png")
quit(0)
