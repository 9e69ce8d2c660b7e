-- Clara comes too late for a seat, and looks on.
register()
press("ZhuChengUI(Clone)/mJJCImg/mRoomBtn")
local first = windows .. "RoomList-new(Clone)/Panel/List/Viewport/Content/00"
waitfor(function() return find(first) and find(first .. "/GameState/state"):text() == "战斗中" end)
tap(first)
press("TishiSelect(Clone)/Root/OK")
fight()
wait(6)
shot("watch.png")
find(windows .. "fightpanel(Clone)/Look"):drag(120, 30)
wait(1)
shot("around.png")
-- What she is told at the end gets lost. She asks for it, sees how it ended, and goes home.
hotfix("ServerEventListener.ShowFightResult", function() hotfix("ServerEventListener.ShowFightResult", nil) end)
press("fightresult(Clone)/Back")
waitfor(function() return find(windows .. "ZhuChengUI(Clone)") end)
log("looked on")
quit(0)
