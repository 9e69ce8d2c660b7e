// The windows about people and progress: full, empty, with the longest names. What servers say comes from the test.
#include "character/profile/PersonUI.h"
#include "core/LiveForEver.h"
#include "core/TimeAction.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Guild.h"
#include "data/Role.h"
#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "engine/ui/widgets.h"
#include "events/achievements/AchieveGetUI.h"
#include "events/achievements/AchieveUI2.h"
#include "social/PlayerMenu.h"
#include "social/chat/ChatUI2.h"
#include "social/friends/FriendInfoUI.h"
#include "social/friends/RankFriendListUI.h"
#include "social/guild/CreatGuildUI.h"
#include "social/guild/GuildDialogs.h"
#include "social/guild/GuildInfoUI.h"
#include "social/guild/GuildListUI.h"
#include "social/mail/MailListUI.h"
#include "social/rank/RankingList.h"
#include "social/voice/VoiceRouletteUI.h"
#include "tests/Fixture.h"
#include "ui/MenuViews.h"
#include "ui/Tabs.h"
#include "ui/UIWarpContent.h"

namespace {

// Hides the pointer template of the same name, so the fixture has to write ::Own for it.
constexpr int Own = 1007;
// Short, long and Latin names, taken in turn by index, so that a list of seven or more shows how
// each of them fits.
constexpr const char* Names[] = {"小墨",   "海边的阿明", "一个名字特别特别长的人", "Kiki", "章鱼哥",
                                 "泡泡糖", "墨镜先生"};

class PeopleTest : public ClientTest {
 protected:
  void SetUp() override {
    ClientTest::SetUp();
    LiveForEver::Make();
    LoadTables();
    GameCache::ControllerAssetBundle = Bundle::Open(Files::Shipped() + "/Controllers/OverrideController.rs");
    GameCache::GameUserInfo = ::Own<Role>::Make();
    Role& role = *GameCache::GameUserInfo;
    role.roleInfo = ::Own<RoleInfo>::Make();
    role.roleSocial = ::Own<RoleSocial>::Make();
    role.roleId = role.roleInfo->roleId = Own;
    role.roleInfo->level = 14;
    role.roleInfo->sex = 1;
    role.roleInfo->name = "小墨";
  }
  // Makes a person from an index alone, so the pictures come out the same each time. Ids begin at
  // 501. In `info` the fifth value falls from 40, so neighbours in a list differ. A status of 1 is
  // a friend, 2 is blocked.
  static Json Person(int i, int status) {
    return Json::Of({{"id", 501 + i},
                     {"status", status},
                     {"rank", i + 1},
                     {"info", Format("{};{};{};{};{};{}", Names[i % 7], 1 + i % 2, i % 4, i % 3, 40 - i, 9 - i % 10)},
                     {"equip", Format("101,10001;102,{};103,30001;104,40001", 20001 + i % 9)}});
  }
  // Fills the player's list without telling any window. With a window open, CallFriendChange has
  // to follow.
  static void MakeFriends(int count) {
    for (int i = 0; i < count; ++i) GameCache::GameUserInfo->RoleFriends.push_back(RoleFriend::FromJson(Person(i, 1)));
  }
  // Odd indices get the long name and even ones the short one. The guild's id is the index plus
  // one, so GuildCard(1) is guild 2.
  static Json GuildCard(int i) {
    return Json::Of(
        {{"id", i + 1},
         {"name", i % 2 ? "八个字的战队名字" : "彩虹"},
         {"level", 1 + i},
         {"exp", 900},
         {"bangzhu", Names[i % 7]},
         {"cnt", 12 + i},
         {"maxcnt", 25},
         {"rank", i + 1},
         {"auto", i % 2},
         {"deedNum", 9000 - i * 700},
         {"bulletin",
          "每天晚上八点一起上线，目标是排行榜第一名！新来的朋友先看看公告，有问题问队长，不要在墨水里睡觉。"},
         {"ctime", "2026-01-05 12:30:00"}});
  }
  // Puts the player into guild 2 with the given post; he is member 0. The others get ids from 501
  // and posts 2, 3, 4, 1 in turn, and every second one is online.
  static void JoinGuild(int job, int members) {
    Json guild = GuildCard(1), list = Json::List({});
    for (int i = 0; i < members; ++i)
      list.Add(Json::Of({{"id", i ? 500 + i : Own},
                         {"name", i ? Names[i % 7] : "小墨"},
                         {"job", i ? 1 + i % 4 : job},
                         {"level", 10 + i},
                         {"deed", 100 * i},
                         {"deedWeek", 10 * i},
                         {"online", i % 2},
                         {"lt", TimeAction::GetTimestamp(TimeAction::GetCurSysTime()) - i * 7200000}}));
    // The card alone would claim 12 + 1 = 13 members, so the number is set again to match the
    // list.
    guild.Set("cnt", members);
    guild.Set("member", list);
    GameCache::MyGuild->RefreshData(guild);
  }
  // Waits for a window to open and lets it settle, longer when a picture is to be taken. It
  // returns null if the window doesn't come, so callers have to check before using it. The pointer
  // doesn't own the window and is of no use once that is closed.
  template <class Window>
  Window* Wait(const char* picture) {
    if (!RunUntil([] { return static_cast<bool>(Window::Instance); })) return nullptr;
    RunSeconds(drawing ? 1.2 : 0.5);
    if (drawing) Shoot(picture);
    return Window::Instance.Get();
  }
};

TEST_F(PeopleTest, FriendsFollowWhatTheServerTells) {
  MakeFriends(3);
  FriendInfoUI::Show(FriendOprType::好友);
  FriendInfoUI* const window = Wait<FriendInfoUI>("");
  ASSERT_TRUE(window);
  // Counted anew at each call, as rows come and go with the list.
  const auto rows = [&] { return window->View->warpContent1->Object().AllBelow<FrienderItem>(false).size(); };
  EXPECT_EQ(rows(), 3u);
  // A reference to the player's own list: changing it changes what the window will read at the
  // next signal.
  std::vector<RoleFriend>& friends = GameCache::GameUserInfo->RoleFriends;
  friends[1].Status = 2;
  // The blocked friend leaves this tab, 3 - 1 = 2, and turns up alone on tab 3.
  GameDelegateMgr::CallFriendChange(friends[1]);
  RunFrames();
  EXPECT_EQ(rows(), 2u);
  window->View->mTabs->Choose(3);
  RunFrames();
  EXPECT_EQ(rows(), 1u) << "blocked now";
  friends.clear();
  // The hint for an empty list has to show at once, without a frame in between. An empty
  // RoleFriend will do, as nobody in particular has changed.
  GameDelegateMgr::CallFriendChange(RoleFriend());
  EXPECT_TRUE(window->View->TiShi->Object().Active());
  TakeLog();
}

TEST_F(PeopleTest, WhatAPostAllows) {
  using A = PlayerAction;
  // The first number is the player's own post and the second that of the other one: 1 leads, 4 is
  // a plain member.
  const std::vector<PlayerChoice> leader = GuildInfoUI::GetAbility(1, 4), member = GuildInfoUI::GetAbility(4, 1);
  EXPECT_EQ(std::ranges::count(leader, PlayerChoice{A::设置职位, 2}), 1);
  EXPECT_EQ(std::ranges::count(leader, PlayerChoice{A::设置职位, 4}), 0) << "he has it already";
  EXPECT_EQ(std::ranges::count(leader, PlayerChoice{A::转让队长}), 1);
  // Compared as a whole, so a plain member must be offered exactly these two choices, in this
  // order.
  EXPECT_EQ(member, (std::vector<PlayerChoice>{{A::查看信息}, {A::私聊}}));
  // Times are rounded down to the largest unit that fits: 3599 seconds are 59 minutes, 86399 are
  // 23 hours. Less than a minute, or a time in the future such as -5, counts as one minute.
  const std::pair<int64_t, const char*> times[] = {{-5, "1分钟前"},   {59, "1分钟前"},     {3599, "59分钟前"},
                                                   {3600, "1小时前"}, {86399, "23小时前"}, {86400, "1天前"}};
  for (const auto& [seconds, text] : times) EXPECT_EQ(GuildInfoUI::GetOfflineTimeFormatedString(seconds), text);
}

TEST_F(PeopleTest, AGuildThatIsGoneClosesItsWindow) {
  JoinGuild(1, 5);
  GuildInfoUI::Show();
  GuildInfoUI* const window = Wait<GuildInfoUI>("");
  ASSERT_TRUE(window);
  // The player leads this guild of five, so leaving isn't offered to him.
  EXPECT_FALSE(window->View->NumberInfoLeave->IsShow()) << "others are in it";
  *GameCache::MyGuild = {};
  // The signal makes the open window look again. It finds no guild any more, gives way to the list
  // of guilds and closes.
  GameDelegateMgr::CallGuildInfoChange();
  EXPECT_TRUE(RunUntil([] { return GuildListUI::Instance && !GuildInfoUI::Instance; }));
  TakeLog();
}

TEST_F(PeopleTest, AchievementsInTheirOrder) {
  // These values put the four in different states: 1101 has been taken, 1102 is reached, and the
  // other two are still short of their goals.
  GameCache::GameUserInfo->roleConfig.Set("login", "8,0,2");
  GameCache::GameUserInfo->roleAchive.Set("aCompleteInfo", "1101,1");
  std::vector<const AchieveBase*> list;
  // Given in an order unlike the expected one, so a sort that does nothing fails. The ids have to
  // be in the tables that SetUp loads, since each entry is used below.
  for (const int id : {1103, 1101, 1111, 1102}) list.push_back(GameCache::AchieveBaseDatas.Find(id));
  AchieveUI2::Sort(list);
  std::vector<int> ids;
  for (const AchieveBase* const one : list) ids.push_back(one->ID);
  EXPECT_EQ(ids, (std::vector{1102, 1111, 1103, 1101})) << "reached, nearest, far, taken";
}

class PeoplePictures : public PeopleTest {
 protected:
  // Set before SetUp runs; it also makes Wait take its pictures.
  PeoplePictures() { drawing = true; }
};

TEST_F(PeoplePictures, Friends) {
  FriendInfoUI::Show(FriendOprType::好友);
  FriendInfoUI* const window = Wait<FriendInfoUI>("friends_empty");
  ASSERT_TRUE(window);
  MakeFriends(12);
  // The friends were added behind the window's back, so it has to be told before the full list can
  // be drawn.
  GameDelegateMgr::CallFriendChange(RoleFriend());
  RunSeconds(1.5);
  Shoot("friends_full");
  window->View->mTabs->Choose(1);
  RunSeconds(0.5);
  Shoot("friends_add");
  window->Close();
  RankFriendListUI::Show(Json::Of({{"cfs", Json::List({Json::Of({{"uid", 7},
                                                                 {"name", "小墨"},
                                                                 {"step", 3},
                                                                 {"state", 2},
                                                                 {"grid", 5},
                                                                 {"sex", 2},
                                                                 {"cc", 1},
                                                                 {"ec", 1}})})}}));
  ASSERT_TRUE(Wait<RankFriendListUI>("rank_friends"));
  RankFriendListUI::Instance->Close();
  ChatUI2::Show(ChatType::世界频道);
  ChatUI2* const chat = Wait<ChatUI2>("chat");
  ASSERT_TRUE(chat);
  EXPECT_TRUE(Press("Canvas/UIParent/Chat(Clone)/Root/Bar/Faces"));
  // The faces are filled in after the panel opens, so the last one has to have its content too.
  // The number of children is checked first, which keeps Child(24) within the list.
  EXPECT_TRUE(RunUntil([chat] {
    const SceneObject& faces = *chat->Object().Find("Root/Bar/Expression/Faces");
    return faces.ChildCount() == 25 && faces.Child(24)->ChildCount() > 0;
  }));
  RunSeconds(0.3);
  Shoot("chat_faces");
  TakeLog();
}

TEST_F(PeoplePictures, Mails) {
  MailListUI::Show();
  ASSERT_TRUE(Wait<MailListUI>("mails_empty"));
  // Nine letters mix the cases: every third has the long title, those with i = 3 and 7 are
  // flagged, and the third has a time for deletion before it was sent. Even ones carry six gifts
  // and odd ones none, with an icon to match.
  for (int i = 0; i < 9; ++i)
    GameCache::MaiList.push_back(Json::Of(
        {{"id", i + 1},
         {"send", "系统"},
         {"title", i % 3 ? "欢迎来到墨海" : "一封标题特别特别长的来自系统的信"},
         {"icon", i % 2 ? 78001 : 78002},
         {"addtime", "2026-12-20 12:00:00"},
         {"deletetime", i == 2 ? "2026-01-01 00:00:00" : "2027-01-05 12:00:00"},
         {"con",
          "很高兴见到你！这是一份见面礼。\n祝你玩得开心，记得常来看看有没有新的信。\n第三行\n第四行\n第五行\n第六行"},
         {"flag", i % 4 == 3 ? 1 : 0},
         {"items", i % 2 ? "" : "1,500,0;70002,2,0;20002,1,7;2,10,0;30002,1,0;40002,1,0"},
         {"type", 1}}));
  GameDelegateMgr::CallMailChange(Json());
  RunSeconds(0.5);
  Shoot("mails_full");
  TakeLog();
}

TEST_F(PeoplePictures, Guilds) {
  GuildListUI::Show();
  ASSERT_TRUE(Wait<GuildListUI>("guilds_empty"));
  CreatGuildUI::Show();
  ASSERT_TRUE(Wait<CreatGuildUI>("guild_creation"));
  // Dialogs are closed one by one while the list of guilds stays open beneath them; the list goes
  // last, before the player joins a guild.
  CreatGuildUI::Instance->Close();
  Guild card;
  card.RefreshData(GuildCard(1));
  CheckGuildInfoUI::Show(card, false);
  ASSERT_TRUE(Wait<CheckGuildInfoUI>("guild_card"));
  CheckGuildInfoUI::Instance->Close();
  GuildListUI::Instance->Close();
  // The player has to be in the guild before GuildInfoUI opens, as the window shows what is in
  // MyGuild.
  JoinGuild(1, 12);
  GuildInfoUI::Show();
  GuildInfoUI* const window = Wait<GuildInfoUI>("guild_info");
  ASSERT_TRUE(window);
  window->View->mTabs->Choose(1);
  RunSeconds(0.5);
  Shoot("guild_members");
  const UIWarpContent& members = *window->View->NumberInfoScrollViewViewportConten;
  // The first row is the player's own.
  members.Object().AllBelow<GuildNumItemMono>(false)[0]->Object().Get<UIWrapper>()->Click();
  ASSERT_TRUE(Wait<PlayerMenu>("guild_own_row"));
  // Looking at oneself is refused: no PersonUI opens, and the menu stays for another choice.
  PlayerMenu::Instance->View->OprContent->Child(0)->Get<UIWrapper>()->Click();
  RunSeconds(0.3);
  Shoot("guild_own_row_refuses");
  EXPECT_FALSE(PersonUI::Instance);
  ASSERT_TRUE(PlayerMenu::Instance);
  PlayerMenu::Instance->Close();
  // The second row is somebody else, so his menu leads to a private chat. The chat opens above the
  // menu and leaves it in place, so the menu has to be closed separately.
  members.Object().AllBelow<GuildNumItemMono>(false)[1]->Object().Get<UIWrapper>()->Click();
  ASSERT_TRUE(Wait<PlayerMenu>(""));
  PlayerMenu::Instance->View->OprContent->Find("私聊")->Get<UIWrapper>()->Click();
  ASSERT_TRUE(Wait<ChatUI2>("guild_member_chat"));
  ChatUI2::Instance->Close();
  RunSeconds(0.3);
  ASSERT_TRUE(PlayerMenu::Instance) << "there may be more to do with him";
  PlayerMenu::Instance->Close();
  window->View->mTabs->Choose(2);
  GuildOprApplyUI::Show();
  ASSERT_TRUE(Wait<GuildOprApplyUI>("guild_applications"));
  GuildOprApplyUI::Instance->Close();
  GuildRankTopUI::Show();
  ASSERT_TRUE(Wait<GuildRankTopUI>("guild_ranking"));
  GuildRankTopUI::Instance->Close();
  GuildOfferUI::Show();
  ASSERT_TRUE(Wait<GuildOfferUI>("guild_offer"));
  GuildOfferUI::Instance->Close();
  ChangeApplyUI::Show();
  ASSERT_TRUE(Wait<ChangeApplyUI>("guild_mode"));
  TakeLog();
}

TEST_F(PeoplePictures, Progress) {
  Role& role = *GameCache::GameUserInfo;
  // The role is filled before the window opens, so the first picture shows achievements that are
  // taken, reached and unfinished.
  role.roleConfig.Set("login", "8,0,2");
  role.roleAchive.Set("achieveLv", "3,120");
  role.roleAchive.Set("achieveLvReward", "1");
  role.roleAchive.Set("aCompleteInfo", "1101,1");
  AchieveUI2::Show();
  AchieveUI2* const window = Wait<AchieveUI2>("achievements");
  ASSERT_TRUE(window);
  // The types hang beside mTabBtn under one parent, so the third of them is reached through that
  // parent.
  window->View->mTabBtn->Parent()->Child(2)->GetBelow<CommonMenuMono>()->mMenuBtn->Click();
  RunSeconds(0.5);
  Shoot("achievements_type");
  AchieveLevelRewardListUI::Show();
  ASSERT_TRUE(Wait<AchieveLevelRewardListUI>("achievement_levels"));
  AchieveLevelRewardListUI::Instance->Close();
  window->Close();
  // Two achievements are reported at once, which the notice has to cope with.
  AchieveGetUI::Show({1102, 2101});
  ASSERT_TRUE(Wait<AchieveGetUI>("achievement_toast"));
  AchieveGetUI::Instance->Close();
  // The role names two voices as chosen, and the entries below make him own them as well.
  role.roleInfo->voices = "72001;72022";
  role.roleItemList.push_back({Own, 72001, 1});
  role.roleItemList.push_back({Own, 72022, 1});
  VoiceRouletteUI::Show();
  ASSERT_TRUE(Wait<VoiceRouletteUI>("voices"));
  VoiceRouletteUI::Instance->Close();
  // No server gives any ranks in this test, so the window is drawn without rows.
  RankingList::Show(1);
  ASSERT_TRUE(Wait<RankingList>("ranking_empty"));
  TakeLog();
}

}  // namespace
