-- Berta joins Anna's room.
local windows = "Canvas/UIParent/"
local function press(path)
  waitfor(function() return find(windows .. path) and find(windows .. path):shown() end, 120)
  wait(0.6)
  find(windows .. path):click()
end
press("login(Clone)/Center/SwitchNumBg/FastRegister")
press("createcharacterui(Clone)/SureBtn")
press("ZhuChengUI(Clone)/mJJCImg/mRoomBtn")
waitfor(function() return find(windows .. "RoomList-new(Clone)") end, 120)
while not find(windows .. "RoomInfo(Clone)") do
  wait(2)
  if find(windows .. "RoomList-new(Clone)") and not find(windows .. "RoomInfo(Clone)") then
    call("GameRoomList.OnClickFastJoin", find(windows .. "RoomList-new(Clone)"))
    wait(2)
  end
end
wait(1)
press("RoomInfo(Clone)/GameStartBtn")


-- In the middle of the fight her client ends.
waitfor(function() return call("ScenesManager.SGameStaue") == 1 end, 300)
call("PlayerControllerManager.On_JoystickLeftMove", call("FightCache.MainPlayer"), {x = -0.3, y = 1})
wait(3)
quit(0)
