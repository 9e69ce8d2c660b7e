-- Clara comes too late for a seat, and looks on.
local windows = "Canvas/UIParent/"
local function press(path)
  waitfor(function() return find(windows .. path) and find(windows .. path):shown() end, 120)
  wait(0.6)
  find(windows .. path):click()
end
press("login(Clone)/Center/SwitchNumBg/FastRegister")
press("createcharacterui(Clone)/SureBtn")
press("ZhuChengUI(Clone)/mJJCImg/mJJCBtn")
waitfor(function() return find(windows .. "RoomList-new(Clone)") end, 120)
local first = 12  -- the first room's number
wait(45)          -- they have to begin
call("GameRoomList.OnClickRoom", find(windows .. "RoomList-new(Clone)"), {roomNum = first, rst = 2, isPw = ""})
press("TishiSelect(Clone)/Root/OK")
waitfor(function() return call("ScenesManager.SGameStaue") == 1 end, 120)
wait(6)
shot("watch1.png")
wait(6)
shot("watch2.png")
log("looked on")
press("fightpanel(Clone)/Set")
press("fightmenu(Clone)/Panel/Leave")
press("TishiSelect(Clone)/Root/OK")
waitfor(function() return find(windows .. "ZhuChengUI(Clone)") end, 60)
quit(0)
