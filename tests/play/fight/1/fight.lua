-- A guest comes in, opens a room, and fights against the robots that join him.
enter()
wait(0.5)
shot("lobby.png")
press("ZhuChengUI(Clone)/mJJCImg/mRoomBtn")
waitfor(function() return find(windows .. "RoomList-new(Clone)") end)
wait(1)
shot("rooms.png")
local function others(number, name, num, password, status, time)
  return {roomNum = number, rnm = name, num = num, maxnum = 8, map = 201, isPw = password, rst = status, rmd = 1, time = time}
end
local list = find(windows .. "RoomList-new(Clone)")
call("GameRoomList.Refresh", list, {list = {
  others(48, "一个名字特别特别长的房间", 8, "1", 0, 0), others(3, "小章的房间", 3, "", 0, 0),
  others(105, "来打架", 6, "", 2, 0), others(1204, "周末开黑", 8, "", 2, 65)}})
wait(0.8)
shot("others.png")
call("GameRoomList.AskPassword", list, 48)
wait(0.5)
shot("password.png")
press("RoomList-new(Clone)/PasswordTishi/Panel/Close")
press("RoomList-new(Clone)/CreateBtn")
local room = windows .. "RoomInfo(Clone)/"
waitfor(function() return find(room .. "GameStartBtn") end)
wait(1)
shot("room.png")
-- He is alone until the robots have come.
local robot = room .. "NormalName/Plate2/Ready"
waitfor(function() return find(robot) and find(robot):shown() end)
shot("robots.png")
start("RoomInfo(Clone)/", "GameStartBtn")
waitfor(function() return find("Canvas/loadingui3(Clone)/loadprocess(Clone)") end)
wait(1.5)
shot("loading.png")
waitfor(function() return find(windows .. "fightpanel(Clone)") end)
-- He fights as a thumb would, and it counts.
call("AutoPlay.Play")
local score = windows .. "fightpanel(Clone)/RightTop/Score/Value"
waitfor(function() return find(score) and (tonumber(find(score):text()) or 0) > 20 end)
wait(6)
shot("fight.png")
-- Afterwards he is in his room again, and the robots wait for the next fight.
call("FightResult3C.ExitToRoom")
waitfor(function() return find(robot) and find(robot):shown() end)
wait(1)
shot("back.png")
press("RoomInfo(Clone)/Back")
press("RoomList-new(Clone)/Back")
wait(1)
shot("home.png")
quit(0)
