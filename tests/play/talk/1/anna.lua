-- Anna takes Berta into a level, and they talk. What their microphones hear is noise.
local room = "RoomInfo(Clone)/"
enter()
wait(0.5)
press("ZhuChengUI(Clone)/mJJCImg/mRoomBtn")
press("RoomList-new(Clone)/CreateBtn")
local function friend()
  for seat = 2, 8 do
    local plate = room .. "NormalName/Plate" .. seat
    if shown(plate .. "/Ready") and find(windows .. plate .. "/Name"):text():find("游客") then return true end
  end
end
there(room .. "ModeBtn")
call("RoomInfoUI.ChangeMode", find(windows .. "RoomInfo(Clone)"), 1104)
waitfor(friend, 300)
wait(1)
press(room .. "GameStartBtn")
talk()
quit(0)
