-- Berta follows Anna into a level, and they talk.
local room = "RoomInfo(Clone)/"
enter()
wait(0.5)
press("ZhuChengUI(Clone)/mJJCImg/mRoomBtn")
local first = windows .. "RoomList-new(Clone)/Panel/List/Viewport/Content/00"
waitfor(function() return find(first) and find(first .. "/State"):text() == "等待开始" end, 300)
wait(2)
tap(first)
there(room .. "GameStartBtn/ReadyBtn")
wait(1)
if shown(room .. "GameStartBtn/ReadyBtn") then press(room .. "GameStartBtn") end
talk()
quit(0)
