-- The next day the account is there: one press, and everything is as it was.
local panel = "Canvas/UIParent/login(Clone)/Center/LoginBg/"
waitfor(function() return find(panel .. "Login") and find(panel .. "Login"):shown() end)
wait(1)
shot("remembered.png")
tap(panel .. "Login")
local name = "Canvas/UIParent/ZhuChengUI(Clone)/Role/Name"
waitfor(function() return find(name) and find(name):text() == "moyu77" end)
quit(0)
