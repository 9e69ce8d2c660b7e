-- A new player registers, comes into the lobby, and leaves.
local panel = "Canvas/UIParent/login(Clone)/Center/"
waitfor(function() return find(panel .. "SwitchNumBg/ManualRegister") end)
wait(1)
tap(panel .. "SwitchNumBg/RememberToggle")
tap(panel .. "SwitchNumBg/ManualRegister")
wait(1)
shot("register.png")
find(panel .. "RegisterBg/zcUser"):type("moyu77")
find(panel .. "RegisterBg/zcPwd"):type("geheim")
tap(panel .. "RegisterBg/LoginOk")
local sure = "Canvas/UIParent/createcharacterui(Clone)/SureBtn"
waitfor(function() return find(sure) end)
wait(1)
shot("character.png")
tap(sure)
local name = "Canvas/UIParent/ZhuChengUI(Clone)/Role/Name"
waitfor(function() return find(name) and find(name):text() == "moyu77" end)
wait(1)
shot("lobby.png")
quit(0)
