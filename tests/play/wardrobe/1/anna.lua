-- Anna opens her gift and wears what was in it, raises a talent, puts in a chip, and joins Berta.
local windows = "Canvas/UIParent/"
local function shown(path)
  local node = find(windows .. path)
  return node and node:shown() and node
end
local function there(path) waitfor(function() return shown(path) end, 120) end
local function press(path, limit) tap(windows .. path, limit) end
local function expect(path, text)
  for _ = 1, 40 do
    if shown(path) and shown(path):text() == text then return end
    wait(0.25)
  end
  error(path .. " says " .. tostring(shown(path) and shown(path):text()) .. ", not " .. text)
end
press("login(Clone)/Center/SwitchNumBg/FastRegister")
press("createcharacterui(Clone)/SureBtn")
there("ZhuChengUI(Clone)/Role")
wait(1)

local Bag, Chips, Badge = 2, 15, 18
call("UITool.GetGotoByFunctionType", Bag, "")
there("BagUI3(Clone)/Menu/Kinds")
wait(1)
call("Tabs.Choose", find(windows .. "BagUI3(Clone)/Menu/Kinds"), 3)
press("BagUI3(Clone)/ButtomRightList/List/Viewport/Content/02/Cell")
press("BagUI3(Clone)/ButtomRight/Info/Open")
press("GetItem(Clone)/Sure")
press("GiftOpen(Clone)/Root/Sure")
wait(0.5)
call("Tabs.Choose", find(windows .. "BagUI3(Clone)/Menu/Kinds"), 1)
press("BagUI3(Clone)/ButtomRightList/List/Viewport/Content/01/Cell")
expect("BagUI3(Clone)/ButtomRight/Info/Name", "耳机")
press("BagUI3(Clone)/ButtomRight/Info/Equip")
there("BagUI3(Clone)/ButtomRight/Info/yzb")
wait(0.5)
shot("bag.png")
press("BagUI3(Clone)/TopRight/Back")

press("ZhuChengUI(Clone)/Role")
press("PersonUI(Clone)/Top/Talent")
expect("InnateUI(Clone)/List/Value", "40")
press("InnateUI(Clone)/Info/UpGrade")
expect("InnateUI(Clone)/List/Value", "39")
shot("talent.png")
press("InnateUI(Clone)/Close")
wait(0.6)
shot("profile.png")
press("PersonUI(Clone)/Back")

call("UITool.GetGotoByFunctionType", Chips, "")
press("RuneInfoUI(Clone)/RuneEquip/Slots/Center/Type1/Item0")
press("RuneInfoUI(Clone)/RuneEquip/Right/Info/Info2/List/Viewport/Content/00")
waitfor(function() return shown("RuneInfoUI(Clone)/RuneEquip/Slots/Center/Type1/Item0/Icon") end, 20)
press("RuneInfoUI(Clone)/RuneEquip/Slots/Page/Luckdrow")
press("RuneLuckdrowUI(Clone)/OneTime")
there("RuneLuckdrowUI(Clone)/GetItem/Sure")
wait(1)
shot("chip.png")
press("RuneLuckdrowUI(Clone)/GetItem/Sure")
press("RuneLuckdrowUI(Clone)/Back")
wait(0.5)
shot("chips.png")
press("RuneInfoUI(Clone)/Top/Back")

call("UITool.GetGotoByFunctionType", Badge, "")
press("TrinketUI(Clone)/Reward/Head/Get")
press("GetItem(Clone)/Sure")
press("TrinketOpenUI(Clone)/Root/Close")
wait(0.5)
shot("badge.png")
press("TrinketUI(Clone)/Back")

call("FightGameList.Show", false)
there("RoomList-new(Clone)")
call("GameRoomList.OnClickFastJoin", find(windows .. "RoomList-new(Clone)"))
press("RoomInfo(Clone)/GameStartBtn")
waitfor(function() return call("ScenesManager.SGameStaue") == 1 end, 300)
wait(5)
quit(0)
