-- He is in the lobby, which asks for his name. Then he closes the game in his first fight.
local windows = "Canvas/UIParent/"
local function press(path)
  waitfor(function() return find(windows .. path) and find(windows .. path):shown() end, 120)
  wait(0.6)
  find(windows .. path):click()
end
press("login(Clone)/Center/SwitchNumBg/FastRegister")
waitfor(function() return find(windows .. "ZhuChengUI(Clone)") end, 120)
press("ChangeName(Clone)/Root/OK")
waitfor(function() return find(windows .. "Guider(Clone)") end, 60)
shot("rooms.png")
press("Guider(Clone)/Skip")
call("NewGuiderUI.FightFirst")
waitfor(function() return call("ScenesManager.SGameStaue") == 1 end, 120)
quit(0)
