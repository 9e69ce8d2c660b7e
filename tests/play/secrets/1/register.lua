-- Registers with a password that stands out, is cut off in the lobby, and comes back.
-- Each session is told backwards, so that "check" knows what to look for.
hotfix("SocketLogic.SendLogin", function(command, route, body, callBack)
  log("session " .. body.passwd:reverse())
  original(command, route, body, callBack)
end)
local panel = "Canvas/UIParent/login(Clone)/Center/"
waitfor(function() return find(panel .. "SwitchNumBg/ManualRegister") end)
wait(1)
tap(panel .. "SwitchNumBg/RememberToggle")
tap(panel .. "SwitchNumBg/ManualRegister")
wait(1)
find(panel .. "RegisterBg/zcUser"):type("moyu88")
find(panel .. "RegisterBg/zcPwd"):type("Xq7-Zebrafink")
tap(panel .. "RegisterBg/LoginOk")
local sure = "Canvas/UIParent/createcharacterui(Clone)/SureBtn"
waitfor(function() return find(sure) end)
wait(1)
tap(sure)
local name = "Canvas/UIParent/ZhuChengUI(Clone)/Role/Name"
waitfor(function() return find(name) and find(name):text() == "moyu88" end)
local back = false
hotfix("ReConnectUI.Answered", function(self, reply)
  original(self, reply)
  back = true
end)
call("SocketBase.CloseReceiveThread", find("LiveForEver"))
waitfor(function() return back end)
quit(0)
