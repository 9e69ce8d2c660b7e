-- Whatever he broke off: he is in the lobby, and has his name.
local windows = "Canvas/UIParent/"
-- Where the desktop keeps secrets, the account is remembered.
local login = waitfor(function()
  for _, path in ipairs({"LoginBg/Login", "SwitchNumBg/FastRegister"}) do
    local button = find(windows .. "login(Clone)/Center/" .. path)
    if button and button:shown() then return button end
  end
end, 120)
wait(1)
login:click()
waitfor(function() return find(windows .. "ZhuChengUI(Clone)/Role/Name") end, 120)
wait(1)
assert(find(windows .. "ZhuChengUI(Clone)/Role/Name"):text() ~= "", "no name")
quit(0)
