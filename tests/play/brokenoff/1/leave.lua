-- A new player closes the game in the middle of his first lesson.
local windows = "Canvas/UIParent/"
local function press(path)
  waitfor(function() return find(windows .. path) and find(windows .. path):shown() end, 120)
  wait(0.6)
  find(windows .. path):click()
end
press("login(Clone)/Center/SwitchNumBg/FastRegister")
press("createcharacterui(Clone)/SureBtn")
waitfor(function() return find(windows .. "GuiderUI(Clone)/Choose/Next") end, 120)
wait(3)  -- the mask of the way in has gone
press("GuiderUI(Clone)/Choose/Next")
wait(1)
quit(0)
