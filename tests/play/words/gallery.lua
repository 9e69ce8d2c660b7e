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
  screen("FriendInfoUI", 4, "blocked"), screen("RankFriendListUI"), screen("MailListUI"), screen("ChatUI2", 4, "chat"),
  screen("ChatUI2", 7, "private"), screen("RankingList", 1, "levels"), screen("RankingList", 2, "steps"),
  screen("VoiceRouletteUI"),
  screen("GuildListUI"), behind("GuildListUI", 0, "GuildList(Clone)/Creat", "guild founding"),
  screen("GuildInfoUI"), screen("GuildShopUI"), screen("GuildFightListUI"),
  screen("FightModeSelUI"), screen("FightTrainUI"), window("FightGameList", false), window("LuanDouGameList", Brawl),
  screen("CustomInviteFriendUI", 11), screen("DTSModelSelectUI"), screen("LdTopUI"), screen("FuzionUI"),
  screen("UGCMapInfoUI"), screen("UgcMapListUI"), screen("CampMatchJoinUI"), screen("CampMatchMainUI"),
  screen("CampShopUI"),
  screen("ActDailyTaskUI"), screen("AchieveUI2"), screen("ActSignWeekUI"), screen("ActLoginWeekUI"),
  screen("ActivityCurrencyUI", -1), screen("NewYearActsUI"), screen("ActivityJNHUI"), screen("BattleOrderUI", 1),
  screen("UpGradeActivityUI", 1), screen("LevelTipsUI", -1), window("RuleTishiUI", 104),
}

local function alone() return call("ZhuChengUI.IsAlone", find(windows .. "ZhuChengUI(Clone)")) end
local function back(what)
  for _ = 1, 12 do
    if alone() then return end
    key(Escape)
    wait(0.3)
  end
  error("Esc doesn't close " .. what)
end

local pictures = 0
function picture(name)
  pictures = pictures + 1
  shot(string.format("%02d %s.png", pictures, name))
end

-- Somebody who has been here for a while: friends, who agree soon, and a guild.
local function settle()
  for neighbour = 501, 524 do
    call("ServerAPI.FriendOPAddFriend", neighbour, function() end)
    wait(0.1)
  end
  call("GuildTool.Apply", 2)
  local info, menu = "GuildInfoUI", "GuildInfo(Clone)/"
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
    wait(0.6)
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
  there("MainScene(Clone)/Back")
  wait(2)
  picture("city")
  press("MainScene(Clone)/Back")
  press("ZhuChengUI(Clone)/mJJCImg/mJJCBtn")
  there("MatchRoom(Clone)/GameStartBtn")
  wait(5)
  picture("team")
  press("MatchRoom(Clone)/Back")
  there("ZhuChengUI(Clone)/Role")
  press("ZhuChengUI(Clone)/RightButtom/Rank")
  there("StepModelSelect(Clone)")
  wait(2)
  picture("rank")
  press("StepModelSelect(Clone)/MoreBtn")
  there("RankRoomReady(Clone)/Cards")
  wait(3)
  picture("rank team")
end
