-- A new player recharges, buys a weapon and wears it, takes what the day gives him, and draws. Nothing gets lost on the way.
hurry(4)
local function got() -- "恭喜获得"
  press("GetItem(Clone)/Sure")
  waitfor(function() return not find(windows .. "GetItem(Clone)") end)
end
local function open(button, window)
  call("UITool.GetGotoByFunctionType", button, "")
  there(window .. "(Clone)")
  wait(1)
end

enter()
hear()

local Bag, Shop, Tasks, Draw, Week, Recharge = 2, 3, 5, 11, 14, 24

open(Recharge, "RechargeUI")
for pack = 1, 3 do
  press(string.format("RechargeUI(Clone)/Packs/Viewport/Content/%02d/Pack", pack))
  got()
end
expect("RechargeUI(Clone)/Jewel/Num", "0004805")
shot("recharged.png")
press("RechargeUI(Clone)/Back")

open(Shop, "ShopUI2")
press("ShopUI2(Clone)/Goods/List/Viewport/Content/00/Btn")
wait(1)
shot("buying.png")
press("TishiBuy(Clone)/Sheet/Buttons/Buy")
press("TishiSelect(Clone)/Root/OK")
got()
expect("ShopUI2(Clone)/TopRightJewelNum/Num", "0004635")
shot("bought.png")
press("ShopUI2(Clone)/Back")

open(Bag, "BagUI3")
local info = "BagUI3(Clone)/ButtomRight/Info/"
for place = 0, 5 do
  local cell = string.format("BagUI3(Clone)/ButtomRightList/List/Viewport/Content/%02d/Cell", place)
  if shown(cell .. "/Name") and shown(cell .. "/Name"):text() == "彩虹机枪" then press(cell) end
end
press(info .. "Equip")
there(info .. "yzb")
shot("worn.png")
press("BagUI3(Clone)/TopRight/Back")

open(Tasks, "ActDailyTask")
press("ActDailyTask(Clone)/Tasks/Viewport/Content/00/BG/Claim/State")
got()
shot("tasks.png")
press("ActDailyTask(Clone)/Back")

open(Week, "ActLoginWeek")
press("ActLoginWeek(Clone)/Panel/Days/Day/Item")
got()
press("ActLoginWeek(Clone)/Back")

call("ActSignWeekUI.Show")
press("ActSignWeek(Clone)/Root/State")
got()
expect("ActSignWeek(Clone)/Root/State/Text", "已签到")
wait(1)
shot("signed.png")
press("ActSignWeek(Clone)/Root/Close")

call("Screens.Open", "ActivityUI", 0)
press("ActivityUI(Clone)/Panels/Panel/ActGrade(Clone)/Tasks/Viewport/Content/00/BG/Claim/State")
got()
shot("gifts.png")
press("ActivityUI(Clone)/Back")

local MayDay, Recharging = 10, 2
wait(1)
call("Screens.Open", "ActivityCurrencyUI", MayDay)
there("Act51UI(Clone)/Panels/Panel/ActivityCumulativeCollection(Clone)")
call("Tabs.Choose", find(windows .. "Act51UI(Clone)/Panels/Menu/Viewport/Content/Tabs"), Recharging)
press("Act51UI(Clone)/Panels/Panel/Activity51ContinuousRecharge(Clone)/Tasks/Viewport/Content/00/BG/Claim/State")
got()
press("Act51UI(Clone)/Back")

call("Screens.Open", "GuildShopUI", 0)
there("GuildShop(Clone)/Root/Info/Buy")
wait(1)
shot("guild.png")
press("GuildShop(Clone)/Root/Close")

open(Shop, "ShopUI2")
shot("shop.png")
expect("ShopUI2(Clone)/TopRightgoldNum/Num", "0003700")
expect("ShopUI2(Clone)/TopRightJewelNum/Num", "0004655")

-- On the range he tries what he doesn't own.
press("ShopUI2(Clone)/Left/DBCBtn")
fight()
press("fightpanel(Clone)/shop/Weapon")
press("BagUI3(Clone)/ButtomRightList/List/Viewport/Content/06/Cell")
press(info .. "Equip")
there(info .. "yzb")
wait(1)
shot("lent.png")
press("BagUI3(Clone)/Weapons")
there("Weapons(Clone)/Bottom/next")
wait(1)
shot("weapons.png")
press("Weapons(Clone)/Bottom/next")
press("Weapons(Clone)/Bottom/Scroll View/Viewport/Content/09/Cell")
expect("Weapons(Clone)/TopCenter/Neirong/name", "家用滚刷")
wait(1)
shot("weapon.png")
press("Weapons(Clone)/TopCenter/Neirong/buy")
waitfor(function() return not find(windows .. "Weapons(Clone)") end)
wait(1)
shot("range.png")
press("fightpanel(Clone)/shop/Back")
there("ZhuChengUI(Clone)/Role")
hear()

-- Another name costs a card.
press("ZhuChengUI(Clone)/Role")
press("PersonUI(Clone)/Top/ChangeName")
press("TishiBuy(Clone)/Sheet/Close")
press("PersonUI(Clone)/Back")

open(Draw, "LuckyDraw")
expect("LuckyDraw(Clone)/Keys/Num", "11")
press("LuckyDraw(Clone)/ten")
wait(1.8)
shot("chest.png")
there("LuckyDraw(Clone)/GetItem/Root/Btn")
wait(8)
shot("prizes.png")
expect("LuckyDraw(Clone)/Keys/Num", "1")
quit(0)
