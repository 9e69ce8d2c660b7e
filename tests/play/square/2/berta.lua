-- Berta agrees to be Anna's friend, and meets her on the square when she is called.
enter()
hear()
local friends, Friends = "FriendInfo(Clone)/", 6
local request = friends .. "Panel/Messages/Viewport/Content/00/"
local first = friends .. "Panel/Players/Viewport/Content/00/"
call("UITool.GetGotoByFunctionType", Friends, "")
repeat
  press(friends .. "Root/BlackBtn")
  press(friends .. "Root/InfoBtn")
  wait(1)
until shown(request .. "Event") and find(windows .. request .. "Event"):text():find("想加你为好友")
press(request .. "Agree")
press(friends .. "Root/FriendBtn")
there(first .. "Name")
wait(0.5)
local anna = find(windows .. first .. "Name"):text()
press(friends .. "Back")
meet(anna)
quit(0)
