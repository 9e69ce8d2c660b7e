// Chat, the menu of its speakers, rows of players, red dots.
#include "core/LiveForEver.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Role.h"
#include "engine/assets/templates.h"
#include "engine/ui/widgets.h"
#include "events/badges/UITag.h"
#include "social/PlayerMenu.h"
#include "social/VoiceChatBridge.h"
#include "social/chat/ChatBar.h"
#include "social/chat/ChatList.h"
#include "social/chat/ChatUI2.h"
#include "social/voice/VoiceQueue.h"
#include "tests/Fixture.h"
#include "ui/PlayerRow.h"
#include "ui/Tabs.h"

namespace {

// Own hides the pointer template of that name in this namespace, which is why the fixture writes
// ::Own.
constexpr int Own = 7, Friend = 501, Blocked = 502, Stranger = 503;

class ChatTest : public ClientTest {
 protected:
  // Set in the constructor, so that it holds by the time ClientTest::SetUp runs.
  ChatTest() { drawing = true; }
  void SetUp() override {
    ClientTest::SetUp();
    LiveForEver::Make();
    LoadTables();
    GameCache::GameUserInfo = ::Own<Role>::Make();
    GameCache::GameUserInfo->roleInfo = ::Own<RoleInfo>::Make();
    GameCache::GameUserInfo->roleId = GameCache::GameUserInfo->roleInfo->roleId = Own;
    // Status 1 is a friend and 2 a blocked player; Stranger is left out of the list, so he is
    // neither. In `info` the first value is the name and the fifth the grade that a row shows.
    for (const auto& [id, status] : {std::pair{Friend, 1}, {Blocked, 2}})
      GameCache::GameUserInfo->RoleFriends.push_back(RoleFriend::FromJson(
          Json::Of({{"id", id}, {"status", status}, {"info", "小墨;1;1;1;12;4"}, {"equip", "102,61"}})));
  }
  // Builds a window from a template and hangs a copy of it under UIParent. Faults in the template
  // fail the test with their text, but don't stop it.
  static Ref<SceneObject> Put(const char* xml) {
    std::vector<TemplateFault> faults;
    const auto made = Templates::Parse(xml, "test", nullptr, &faults);
    for (const TemplateFault& fault : faults) ADD_FAILURE() << fault.text;
    return SceneObject::Copy(*made, GameCache::UIParent);
  }
  // Adds a line to the player's chat the way the game does, so an open list hears of it.
  static void Hear(ChatInfo line) { GameCache::GameUserInfo->AddChat(std::move(line)); }
};

TEST_F(ChatTest, LinesComeGrowAndLeadToTheirSpeakers) {
  const Ref<SceneObject> window =
      Put(R"(<window><image name="Bg" sprite="panel_dark" sliced="true" rect="-200,0,420,500">
    <use part="ChatList" anchors="fill" offsets="10,10,10,10"/></image></window>)");
  ChatList& list = *window->GetBelow<ChatList>();
  constexpr int World = 4, Private = 7, Guild = 10;
  Hear({.sendName = "海边的阿明", .content = "大家好#7一起来玩吧", .sendId = Stranger, .type = World});
  // An empty choice shows the lines of every channel. One line is there before the list opens and
  // the others come while it is open, which tries both ways into it.
  list.Show({});
  Hear({.sendName = "坏人", .content = "广告", .sendId = Blocked, .type = World});
  Hear(
      {.sendName = "小墨",
       .content = "这是一句特别长的话，长到一行放不下，要换到第二行甚至第三行#12才能说完，看看图片#3还在不在它的位置上",
       .sendId = Friend,
       .type = Guild});
  Hear({.sendName = "我", .targetName = "小墨", .content = "<size=99>好</size>", .sendId = Own, .type = Private});
  Hear({.sendName = "小墨", .sendId = Friend, .type = Private, .isVoiceType = true, .voiceLength = 5, .voiceUrl = "x"});
  Hear({.content = "小墨加入了队伍", .type = 9});
  RunSeconds(1);
  Shoot("chat_lines");
  const Ref<SceneObject> content = list.Get<ScrollView>()->content->Object();
  // Six lines were heard and one is blocked, which leaves 5; with the two fixed children that
  // makes 7.
  ASSERT_EQ(content->ChildCount(), 7u) << "the word for nobody, the line to copy, and all but the blocked player's";
  // Line2 is the long one, as the blocked line takes no number. It has to be nearly twice as high
  // as a line that fits in one row, or more.
  EXPECT_GT(content->Find("Line2")->GetRect()->Size().y, 1.8f * content->Find("Line1")->GetRect()->Size().y);

  EXPECT_TRUE(Press(content->Find("Line1")));
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(PlayerMenu::Instance); }));
  RunSeconds(0.5);
  Shoot("player_menu");
  // Line1 was said by the stranger, so his menu must offer to make him a friend.
  EXPECT_TRUE(PlayerMenu::Instance->View->OprContent->Find("加为好友"));
  PlayerMenu::Instance->Close();
  // One guild line and the two fixed children make 3.
  list.Show({ChatType::战队});
  RunFrames();
  EXPECT_EQ(content->ChildCount(), 3u);
  list.Show({ChatType::匹配队伍});
  // This goes to the open list without being stored. With the kept team line and the two fixed
  // children it makes 4.
  GameDelegateMgr::CallTeamChatChange("小墨离开了。");
  RunFrames();
  EXPECT_EQ(content->ChildCount(), 4u) << "that he came is kept, that he left is only told";
}

TEST_F(ChatTest, VoicesWaitForAPressUnlessMatesAreToBeHeardAtOnce) {
  constexpr int World = 4, Team = 9;
  VoiceChatBridge::store = "http://127.0.0.1:9/";
  // Lets a voice be heard and returns how many are queued. The counter is kept between calls, so
  // each voice has an address of its own.
  auto waiting = [count = 0](int speaker, int channel) mutable {
    Hear({.sendId = speaker,
          .type = channel,
          .isVoiceType = true,
          .voiceLength = 2,
          .voiceUrl = Format("{}{}.wav", VoiceChatBridge::store, ++count)});
    return GameCache::WillVoiceChatList.size();
  };
  // Nothing is queued while playing at once is switched off. With it on, another channel and the
  // player's own voice still don't count. The case that does queue comes last, because the
  // returned number is that of the whole queue.
  EXPECT_EQ(waiting(Stranger, Team), 0u);
  ChatCache::isAutoPlayerInChatUI = true;
  EXPECT_EQ(waiting(Stranger, World), 0u);
  EXPECT_EQ(waiting(Own, Team), 0u);
  EXPECT_EQ(waiting(Stranger, Team), 1u);
  VoiceQueue::Stop();
  TakeLog();
}

TEST_F(ChatTest, VoicesOfOtherChannelsWaitForTheirTab) {
  VoiceChatBridge::store = "http://127.0.0.1:9/";
  constexpr int World = 4;
  ChatUI2::Show(ChatType::战队);
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(ChatUI2::Instance); }));
  RunFrames(2);
  // The window is open on the guild's tab, so neither voice may start: Speaker() gives 0 while
  // nobody is heard. Choosing the world's tab starts the stranger's voice at once, with no frame
  // in between, while the friend's private one is for another tab.
  VoiceQueue::Play({.sendId = Stranger, .type = World, .isVoiceType = true, .voiceUrl = VoiceChatBridge::store + "1"});
  VoiceQueue::Play({.sendId = Friend, .type = 7, .isVoiceType = true, .voiceUrl = VoiceChatBridge::store + "2"});
  EXPECT_EQ(VoiceQueue::Speaker(), 0);
  ChatUI2::Instance->View->mTabs->Choose(0);
  EXPECT_EQ(VoiceQueue::Speaker(), Stranger);
  VoiceQueue::Stop();
  TakeLog();
}

TEST_F(ChatTest, WhatIsRefusedAtOnceCanBeMended) {
  ChatUI2::Show(ChatType::世界频道);
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(ChatUI2::Instance); }));
  RunFrames(2);
  const ChatBar& bar = *ChatUI2::Instance->View->mBar;
  const int level = ChatBar::ChatOpenLevel();
  // Tabs have their own numbers, unlike the channel types used above: the world is tab 0 but type
  // 4.
  constexpr int World = 0, Guild = 2, Private = 3;  // tabs
  const struct {
    int tab, level;
    const char *said, *left;
  } cases[] = {{World, level, "a<b", "a<b"},
               {World, level - 1, "你好", "你好"},
               {World, level - 1, "@你好", ""},
               {Guild, level, "你好", ""},
               {Private, level, "你好#5", ""}};
  // What stays in the field shows the outcome: text that was refused is kept for mending, text
  // that was accepted is cleared. The level is needed for the world, yet a line beginning with @
  // passes one level below it.
  for (const auto& [tab, own, said, left] : cases) {
    GameCache::GameUserInfo->roleInfo->level = own;
    ChatUI2::Instance->View->mTabs->Choose(tab);
    bar.mField->Set(said);
    RunSeconds(0.6);
    bar.mSend->Click();
    EXPECT_EQ(bar.mField->text, left) << said;
  }
  TakeLog();
}

TEST_F(ChatTest, PlayersInRows) {
  const Ref<SceneObject> window = Put(R"(<window><use part="PlayerRow"/></window>)");
  PlayerRow& row = *window->GetBelow<PlayerRow>();
  // Name and grade come from the friend's `info`, "小墨;1;1;1;12;4": the first value and the fifth.
  row.Show(GameCache::GameUserInfo->RoleFriends[0]);
  row.Select(true);
  EXPECT_EQ(row.mName->text, "小墨");
  EXPECT_EQ(row.mGrade->text, "12");
  RunSeconds(1);
  Shoot("player_row");
  TakeLog();
}

TEST_F(ChatTest, DotsFollowTheirTopicsAndOtherRules) {
  const Ref<SceneObject> window = Put(R"(<window><image sprite="card" sliced="true" rect="0,0,120,60">
    <use part="Dot" tagEnum="好友"/></image></window>)");
  UITag& dot = *window->GetBelow<UITag>();
  RunFrames(2);
  EXPECT_FALSE(dot.IsLit());
  // The flag alone isn't enough here: the dot looks at it when the topic's signal is called.
  GameCache::isUnReadFriendMsg = true;
  GameDelegateMgr::CallFriendMsgChange();
  EXPECT_TRUE(dot.IsLit());
  RunFrames();
  Shoot("dot");
  // Watch looks at the new topic at once. The unread friend message is still there, but there is
  // no new mail yet, so the light goes out.
  dot.Watch(TagEnum::邮件);
  EXPECT_FALSE(dot.IsLit());
  GameCache::newMailNum = 1;
  GameDelegateMgr::CallFriendMsgChange();
  EXPECT_FALSE(dot.IsLit()) << "it listens to mails now";
  GameDelegateMgr::CallMailChange(Json());
  EXPECT_TRUE(dot.IsLit());
}

}  // namespace
