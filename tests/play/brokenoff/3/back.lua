-- Back in the lobby, and off again in the middle of a training.
local windows = "Canvas/UIParent/"
local function there(path)
  waitfor(function() return find(windows .. path) and find(windows .. path):shown() end, 120)
  wait(0.6)
end
there("login(Clone)/Center/SwitchNumBg/FastRegister")
find(windows .. "login(Clone)/Center/SwitchNumBg/FastRegister"):click()
there("ZhuChengUI(Clone)")
call("Screens.Open", "NewerTrainUI")
there("GuiderUI(Clone)")
quit(0)
