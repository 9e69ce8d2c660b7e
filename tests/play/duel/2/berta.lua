-- Berta joins Anna's room.
register()
press("ZhuChengUI(Clone)/mJJCImg/mRoomBtn")
-- Without one that waits, the quick way would give her a room of her own.
local first = windows .. "RoomList-new(Clone)/Panel/List/Viewport/Content/00"
waitfor(function() return find(first) and find(first .. "/GameState/state"):text() == "等待开始" end)
tap(first)
waitfor(function() return find(windows .. "RoomInfo(Clone)") end)
wait(1)
press("RoomInfo(Clone)/GameStartBtn")


-- In the middle of the fight her client ends.
fight()
call("PlayerControllerManager.On_JoystickLeftMove", call("FightCache.MainPlayer"), {x = -0.3, y = 1})
wait(3)
quit(0)
