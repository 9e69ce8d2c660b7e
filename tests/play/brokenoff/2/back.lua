-- He is in the lobby, which asks for his name. Then he closes the game in his first fight.
local windows = "Canvas/UIParent/"
local function press(path, limit) tap(windows .. path, limit) end
-- Where the desktop keeps secrets, the account is remembered.
local login = waitfor(function()
  for _, path in ipairs({"LoginBg/Login", "SwitchNumBg/FastRegister"}) do
    local button = find(windows .. "login(Clone)/Center/" .. path)
    if button and button:shown() then return button end
  end
end, 120)
wait(1)
login:click()
waitfor(function() return find(windows .. "ZhuChengUI(Clone)") end, 120)
press("ChangeName(Clone)/Root/OK")
waitfor(function() return find(windows .. "Guider(Clone)") end, 60)
shot("rooms.png")
press("Guider(Clone)/Skip")
call("NewGuiderUI.FightFirst")
waitfor(function() return call("ScenesManager.SGameStaue") == 1 end, 120)
quit(0)
