-- The remembered account comes in, and a wrong password doesn't.
hotfix("SocketLogic.SendLogin", function(command, route, body, callBack)
  log("session " .. body.passwd:reverse())
  original(command, route, body, callBack)
end)
local panel = "Canvas/UIParent/login(Clone)/Center/"
waitfor(function() return find(panel .. "LoginBg/Login") and find(panel .. "LoginBg/Login"):shown() end)
wait(1)
tap(panel .. "LoginBg/SwitchBtn")
wait(1)
find(panel .. "SwitchNumBg/Pwd"):type("Xq7-Zebra")
tap(panel .. "SwitchNumBg/Login")
local message = "Canvas/UIParent/TishiSelect(Clone)/Root/Msg"
waitfor(function() return find(message) and find(message):text() == "密码错误" end)
wait(1)
tap("Canvas/UIParent/TishiSelect(Clone)/Root/Cancel")
wait(1)
find(panel .. "SwitchNumBg/Pwd"):type("Xq7-Zebrafink")
tap(panel .. "SwitchNumBg/Login")
local name = "Canvas/UIParent/ZhuChengUI(Clone)/Role/Name"
waitfor(function() return find(name) and find(name):text() == "moyu88" end)
quit(0)
