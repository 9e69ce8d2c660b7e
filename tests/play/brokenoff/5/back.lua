-- Back in the lobby, and off again in the fight that ends a training.
local windows = "Canvas/UIParent/"
local function there(path)
  waitfor(function() return find(windows .. path) and find(windows .. path):shown() end, 120)
  wait(0.6)
end
-- Where the desktop keeps secrets, the account is remembered.
local login = waitfor(function()
  for _, path in ipairs({"LoginBg/Login", "SwitchNumBg/FastRegister"}) do
    local button = find(windows .. "login(Clone)/Center/" .. path)
    if button and button:shown() then return button end
  end
end, 120)
wait(1)
login:click()
there("ZhuChengUI(Clone)")
call("Courses.EnterCombat")
there("GuiderUI(Clone)")
quit(0)
