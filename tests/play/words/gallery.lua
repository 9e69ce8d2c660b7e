-- Opens every window of the lobby, takes a picture of each, and closes it again with Esc.
local Escape = 27
local function screen(name, argument, picture)
  return {picture or name, function() call("Screens.Open", name, argument or 0) end}
end
local function window(class, ...)
  local arguments = {...}
  return {class, function() call(class .. ".Show", table.unpack(arguments)) end}
end
-- What a button of another window opens.
local function behind(first, argument, button, picture)
  return {picture, function()
    call("Screens.Open", first, argument)
    press(button)
  end}
end
local Weapon, Hat, Hammer, Brawl, Level = 10002, 20002, 70002, 3, 1104
local all = {
  screen("PersonUI"), screen("PersonUI", 503, "neighbour"), screen("ChangeNameUI"), screen("TitleListUI"),
  screen("InnateUI"), screen("SetUI"), screen("BagUI3"), screen("RecastUI", Weapon), screen("CoinPropertyUI", 1),
  screen("RuneInfoUI"), screen("TrinketUI"),
  screen("ShopUI2", 2), screen("TishiBuyUI", Hat), screen("ItemPropertyUI", Hat), screen("GiveUI", 2),
  screen("TishiGiveUI", 107), screen("RechargeUI"), screen("VipUI"), screen("ChargeFirstUI"), screen("XufeiUI", Hat),
  screen("LuckyDrawUI", Hammer), screen("BingoUI"),
  screen("FriendInfoUI", 1, "friends"), screen("FriendInfoUI", 2, "strangers"), screen("FriendInfoUI", 3, "messages"),
  screen("FriendInfoUI", 4, "blocked"), screen("RankFriendListUI"), screen("InviteFriendListUI"),
  screen("MailListUI"), screen("ChatUI2", 4, "chat"),
  screen("ChatUI2", 7, "private"), screen("RankingList", 1, "levels"), screen("RankingList", 2, "steps"),
  screen("VoiceRouletteUI"), screen("MailInfoUI", 1),
  screen("GuildListUI"), behind("GuildListUI", 0, "GuildList(Clone)/Creat", "guild founding"),
  screen("GuildInfoUI"), screen("GuildShopUI"), screen("GuildFightListUI"),
  screen("FightModeSelUI"), screen("FightMarryUI"), screen("FightTrainUI"), window("FightGameList", false),
  window("LuanDouGameList", Brawl),
  screen("CustomInviteFriendUI", 11), screen("DTSModelSelectUI"), screen("LdTopUI"), screen("FuzionUI"),
  screen("UGCMapInfoUI"), screen("UgcMapListUI"), screen("CampMatchJoinUI"), screen("CampMatchMainUI"),
  screen("CampShopUI"),
  screen("ActDailyTaskUI"), screen("AchieveUI2"), screen("ActSignWeekUI"), screen("ActLoginWeekUI"),
  screen("OnlineGiftBoxUI"),
  screen("ActivityUI"), screen("ActivityCurrencyUI", -1), screen("ActivityCurrencyUI", 10, "May Day"),
  screen("ActivityCurrencyUI", 15, "Children's Day"), screen("ActivityDaily61UI"),
  screen("ActivityCurrencyUI", 22, "Valentine's Day"), screen("NewYearActsUI"),
  {"poster", function()
    call("Screens.Open", "ActivityAdUI", 0)
    there("AdPoster(Clone)/Close")
  end},
  screen("ActivityJNHUI"), screen("BattleOrderUI", 1),
  screen("UpGradeActivityUI", 1), screen("LevelTipsUI", -1), window("RuleTishiUI", 104),
}

local function alone() return call("ZhuChengUI.IsAlone", find(windows .. "ZhuChengUI(Clone)")) end
local function back(what)
  if what == "XufeiUI" then  -- Esc alone leads back to renewing
    key(Escape)
    press("TishiSelect(Clone)/Root/Cancel")
  end
  for _ = 1, 12 do
    if alone() then return end
    key(Escape)
    wait(0.25)
  end
  error("Esc doesn't close " .. what)
end

local pictures = 0
function picture(name)
  pictures = pictures + 1
  shot(string.format("%02d %s.png", pictures, name))
end

-- Somebody who has been here for a while: friends, who agree soon, a guild, and all that the servers could tell of him.
local Role, Money, Things, Letters, Chat = 3, 5, 6, 18, 24
local function told(command, push) call("SocketLogic.ProcessResponse", find("LiveForEver"), command, push) end
local function settle()
  local things, letters = {}, {}
  for _, kind in ipairs({10000, 12000, 20000, 30000, 40000, 50000, 60000, 72000, 90000, 110000, 112000, 120000}) do
    for i = 1, 8 do
      if call("ItemFacts.Exists", kind + i) then things[#things + 1] = string.format("%d,%d,0,0,0", kind + i, i * 37) end
    end
  end
  for i = 1, 50 do
    letters[i] = {id = 100 + i, send = "WonderwomanOfMelbourne1", title = "一封标题特别特别长的来自远方朋友的信", icon = 78002,
      addtime = "2026-12-20 12:00:00", deletetime = "2027-12-20 12:00:00", flag = i % 3 // 2, type = 1,
      con = string.rep("很高兴见到你！这是一份见面礼，祝你玩得开心。记得常来看看有没有新的信。\n", 9),
      items = "1,500,0;70002,2,0;20002,1,7;2,10,0;30002,1,0;40002,1,0"}
  end
  told(Role, {title = "112004", step = 9, stepExp = 4800, stepUpExp = 5000, exp = 98700, upExp = 123400})
  told(Money, {copper = "98765432", diamond = "87654321"})
  told(Things, {items = table.concat(things, "#")})
  for i = 1, 12 do
    told(Chat, {tp = ({4, 7, 10})[i % 3 + 1], id = 500 + i, nm = "WonderwomanOfMelbourne1", tnm = "我",
      mg = "大家好#7我是新来的，有没有人一起去打一局？我等了很久了"})
  end
  for neighbour = 501, 524 do
    call("ServerAPI.FriendOPAddFriend", neighbour, function() end)
    wait(0.1)
  end
  call("GuildTool.Apply", 2)
  local info, menu = "GuildInfoUI", "GuildInfo(Clone)/"
  all[#all + 1] = {"letters", function()
    call("Screens.Open", "MailListUI", 0)
    wait(0.5)
    told(Letters, {mail = letters})
  end}
  for button, name in pairs({["Tabs/Members"] = "members", ["Tabs/Log"] = "guild log",
    ["Menu/Info/Left/Ways/Rank"] = "guild ranking", ["Menu/Info/Left/Ways/Offer"] = "donation"}) do
    all[#all + 1] = behind(info, 0, menu .. button, name)
  end
end

function gallery(isSettled)
  hotfix("ZhuchengController2D.ZhuchengOpenGuider", function() end)  -- nothing greets him, and lies over what he opens
  enter()
  if isSettled then settle() end
  picture("lobby")
  for _, one in ipairs(all) do
    one[2]()
    for _ = 1, 50 do  -- its bundle may take a while
      if not alone() then break end
      wait(0.1)
    end
    wait(0.5)
    picture(one[1])
    back(one[1])
  end
end

-- What has a scene of its own.
function places()
  press("ZhuChengUI(Clone)/mJJCImg/mRoomBtn")
  press("RoomList-new(Clone)/CreateBtn")
  there("RoomInfo(Clone)/Tools")
  for _ = 1, 7 do call("ServerAPI.RoomCmdOpr", 15) end
  wait(2)
  picture("room")
  call("RoomInfoUI.ChangeMode", find(windows .. "RoomInfo(Clone)"), Level)
  wait(2)
  picture("level room")
  press("RoomInfo(Clone)/Back")
  press("RoomList-new(Clone)/Back")
  press("ZhuChengUI(Clone)/Chat/City")
  there("Zhucheng(Clone)/Back")
  wait(2)
  picture("city")
  press("Zhucheng(Clone)/Back")
  press("ZhuChengUI(Clone)/mJJCImg/mJJCBtn")
  there("MatchRoom(Clone)/GameStartBtn")
  wait(5)
  picture("team")
  press("MatchRoom(Clone)/Back")
  there("ZhuChengUI(Clone)/Role")
  press("ZhuChengUI(Clone)/RightButtom/mZhanJieSaiBtn")
  there("StepModelSelect(Clone)")
  wait(2)
  picture("rank")
  press("StepModelSelect(Clone)/BottomRight/MoreBtn")
  there("RankRoomReady(Clone)/TopRight/Cards")
  wait(3)
  picture("rank team")
end
