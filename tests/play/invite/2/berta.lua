-- Berta accepts, leaves, refuses and accepts again.
local windows = "Canvas/UIParent/"
local function there(path, limit)
  waitfor(function() return find(windows .. path) and find(windows .. path):shown() end, limit or 120)
end
local function press(path, limit) tap(windows .. path, limit) end
press("login(Clone)/Center/SwitchNumBg/FastRegister")
press("createcharacterui(Clone)/SureBtn")
there("ZhuChengUI(Clone)/Role")
press("TishiSelect(Clone)/Root/OK", 200)
there("RoomInfo(Clone)/NormalName/Plate1")
wait(1)
press("RoomInfo(Clone)/Back")
press("TishiSelect(Clone)/Root/Cancel", 200)
waitfor(function() return not find(windows .. "TishiSelect(Clone)") end)
press("TishiSelect(Clone)/Root/OK", 200)
there("MatchRoom(Clone)/GameStartBtn")
wait(8)
quit(0)
