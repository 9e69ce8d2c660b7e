-- The first start fetches everything, and shows how far it is.
local tips = "Canvas/UIParent/StartUI(Clone)/Tips"
waitfor(function() return find(tips) and find(tips):text():find("正在更新资源") end)
wait(2.2) -- the notice goes
shot("updating.png")
waitfor(function() return find("Canvas/UIParent/login(Clone)") end)
wait(1)
shot("updated.png")
quit(0)
