-- Anna asks Berta to be her friend, and calls her onto the square.
enter()
hear()
local friends, Friends = "FriendInfo(Clone)/", 6
local first = friends .. "Panel/Players/Viewport/Content/00/"
local function name() return shown(first .. "Name") and find(windows .. first .. "Name"):text() or "" end
call("UITool.GetGotoByFunctionType", Friends, "")
repeat
  press(friends .. "Root/BlackBtn")
  press(friends .. "Root/AddBtn")
  wait(1)
until name():find("游客")
press(first .. "OprIm")
press(friends .. "Root/FriendBtn")
waitfor(function() return name():find("游客") end)
local berta = name()
press(friends .. "Back")
meet(berta, true)
quit(0)
