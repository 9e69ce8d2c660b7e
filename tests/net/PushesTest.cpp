// What the server's pushes change, and whom they tell.
#include "core/LiveForEver.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Guild.h"
#include "data/Item.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "economy/GetItemUI.h"
#include "engine/ui/widgets.h"
#include "net/SocketLogic.h"
#include "net/ZOBRSDKManager.h"
#include "tests/Fixture.h"
#include "ui/ShowItemBaseMono.h"
#include "ui/TishiSelectUI.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// A link that hears what a test says.
class DeafLink : public SocketLogic {
 public:
  using SocketLogic::ProcessResponse;
};
const RegisterComponent<DeafLink> registered;

// There is no server here: each test hands a message straight to ProcessResponse and compares the
// topics raised, in their order, and the state left in GameCache. The role made in SetUp is the
// baseline for the numbers below, with level 3, exp 10, 100 copper and the achievement entry
// "3,1".
class PushesTest : public ClientTest {
 protected:
  void SetUp() override {
    ClientTest::SetUp();
    MakeInterface();
    link = SceneObject::Make("Link")->Add<DeafLink>();
    link->Object().Add<ZOBRSDKManager>();
    GameCache::GameUserInfo = Role::FromLogin(*Json::Parse(
        R"({"roleId":12,"info":{"level":3,"exp":10,"guildId":0},"social":{"copper":100},"achive":{"completeAchieve":"3,1"}})"));
    *GameCache::MyGuild = {};
// HEAR(MailChange) calls GameDelegateMgr::RegMailChange and notes "MailChange". The lambda takes
// arguments of any number and type, so one macro fits every topic. A topic that is not listed here
// goes unnoticed, and IsEmpty would then say nothing about it.
#define HEAR(topic) GameDelegateMgr::Reg##topic(scope, [this](auto&&...) { heard.emplace_back(#topic); })
    HEAR(RoleInfoChange);
    HEAR(VoiceChange);
    HEAR(EquipChange);
    HEAR(BingoChange);
    HEAR(CurrencyChange);
    HEAR(ItemChange);
    HEAR(ActivityChange);
    HEAR(MailChange);
    HEAR(FriendChange);
    HEAR(FriendMsgChange);
    HEAR(ChatChange);
    HEAR(GuildInfoChange);
    HEAR(AchieveChange);
    HEAR(DayTaskChange);
    HEAR(TrinketChange);
    HEAR(CommonActivityChange);
    HEAR(ConfigChange);
    HEAR(DayConfigChange);
    HEAR(RoomChange);
#undef HEAR
  }
  static Role& Me() { return *GameCache::GameUserInfo; }
  // The topics that a push raises.
  std::vector<std::string> Push(int command, std::string_view json) {
    // Cleared first, so the result holds the topics of this push alone. It is read right after the
    // call, so a topic raised in a later frame would be missing.
    heard.clear();
    link->ProcessResponse(command, Json::Parse(json).value());
    return heard;
  }

  Ref<DeafLink> link;
  std::vector<std::string> heard;
};

TEST_F(PushesTest, ProfileAndMoney) {
  // The level goes from 3 to 4 and the old 3 moves to lastlevel. The exp "x" is no number, so exp
  // stays 10, lastexp is not touched, and one line is logged. RoleInfoChange comes last, after the
  // topics of the single fields.
  EXPECT_THAT(Push(3, R"({"level":4,"exp":"x","equipids":"101,7","voices":"1;2","bingo":"5"})"),
              ElementsAre("VoiceChange", "EquipChange", "BingoChange", "RoleInfoChange"));
  EXPECT_EQ(Me().roleInfo->level, 4);
  EXPECT_EQ(Me().lastRoleInfo.lastlevel, 3);
  EXPECT_EQ(Me().roleInfo->exp, 10) << "no number";
  EXPECT_EQ(Me().lastRoleInfo.lastexp, 0);
  EXPECT_EQ(TakeLog().size(), 1u);
  // Numbers may come as texts: "250" becomes 250, and the 100 he had goes to lastMoney.
  EXPECT_THAT(Push(5, R"({"copper":"250"})"), ElementsAre("CurrencyChange"));
  EXPECT_EQ(Me().roleSocial->copper, 250);
  EXPECT_EQ(Me().lastRoleInfo.lastMoney, 100);
}

TEST_F(PushesTest, Belongings) {
  // The kinds of item must be known before the pushes, since an entry whose ID is not in Items is
  // passed over. ID 2 gets another Type, which keeps it out of the belongings.
  for (const int id : {7, 8}) GameCache::Items.Add({.ID = id, .Type = 2});
  GameCache::Items.Add({.ID = 2, .Type = 3});
  EXPECT_THAT(Push(6, R"({"items":"7,1,1,0,0"})"), IsEmpty()) << "what he had before is no news";
  EXPECT_THAT(Push(6, R"({"items":""})"), IsEmpty());
  // Five entries parted by #: 7 now counts 2, "8,1" is too short and is logged, 99 is unknown, 2
  // is money, and the last one sets 8 to 3. A bad entry does not stop those behind it.
  EXPECT_THAT(Push(6, R"({"items":"7,2,0,0,0#8,1#99,1,0,0,0#2,50,0,0,0#8,3,0,0,0"})"),
              ElementsAre("ItemChange", "ActivityChange"));
  EXPECT_EQ(TakeLog().size(), 1u) << "half an entry";
  ASSERT_EQ(Me().roleItemList.size(), 2u) << "money and unknown things are no belongings";
  EXPECT_EQ(Me().FindItem(7)->num, 2);
  EXPECT_EQ(Me().FindItem(8)->num, 3);

  // Item 7 falls from 2 to 1 and item 8 grows from 3 to 8, so there is one tile, with a gain of X5
  // and a total of 8.
  Push(6, R"({"items":"7,1,0,0,0#8,8,0,0,0","tip":1})");
  ASSERT_TRUE(
      RunUntil([] { return GetItemUI::Instance && GetItemUI::Instance->Object().GetBelow<ShowItemBaseMono>(); }));
  // The wait ends with the first tile. Two more frames give a wrong second one the chance to show
  // up before they are counted.
  RunFrames(2);
  const auto tiles = GetItemUI::Instance->Object().AllBelow<ShowItemBaseMono>();
  ASSERT_EQ(tiles.size(), 1u) << "only what grew";
  EXPECT_EQ(tiles[0]->mItemTime->Object().Tag(), "X5");
  EXPECT_EQ(tiles[0]->mCurNum->text, "8");
  TakeLog();
}

TEST_F(PushesTest, MailAndFriends) {
  // A mail field that is neither a list nor a text with one changes nothing.
  EXPECT_THAT(Push(18, R"({"mail":7})"), IsEmpty());
  // The list may be JSON inside a text, as here, or a plain array, as in the next push. Three
  // mails are named and two are kept, one of them new.
  EXPECT_THAT(Push(18, R"({"mail":"[{\"id\":1,\"flag\":0},{\"id\":2,\"flag\":1},{\"id\":3,\"flag\":2}]"})"),
              ElementsAre("MailChange"));
  EXPECT_EQ(GameCache::MaiList.size(), 2u);
  EXPECT_EQ(GameCache::newMailNum, 1);
  Push(18, R"({"mail":[{"id":1,"flag":1},{"id":2,"flag":2},{"id":4,"flag":1},{"id":5,"flag":0}]})");
  EXPECT_EQ(GameCache::MaiList.size(), 2u);
  EXPECT_EQ(GameCache::newMailNum, 1);

  EXPECT_THAT(Push(54, R"({"id":7,"status":1,"info":"墨;1;1;0;5;0"})"), ElementsAre("FriendChange"));
  // Nobody with id 8 is among the friends. The topic is raised all the same, but the size checked
  // below shows that he is not added.
  EXPECT_THAT(Push(54, R"({"id":8,"status":3})"), ElementsAre("FriendChange"));
  EXPECT_THAT(Push(54, R"({"tp":3,"red":1})"), ElementsAre("FriendMsgChange"));
  ASSERT_EQ(Me().RoleFriends.size(), 1u);
  EXPECT_THAT(Push(24, R"({"tp":4,"id":7,"nm":"墨","mg":"hi"})"), ElementsAre("ChatChange"));
  // This push carries no info, so the name from the first one has to survive the change of status.
  Push(54, R"({"id":7,"status":2})");
  EXPECT_EQ(Me().RoleFriends[0].baseinfo.name, "墨");
  // The same words raised ChatChange before status 2. Now they raise nothing and are not stored,
  // so roleChat still holds one entry.
  EXPECT_THAT(Push(24, R"({"tp":4,"id":7,"mg":"hi"})"), IsEmpty()) << "blocked";
  EXPECT_EQ(Me().roleChat.size(), 1u);
  Push(54, R"({"id":7,"status":4})");
  EXPECT_THAT(Me().RoleFriends, IsEmpty());
}

// An invitation is a question, but not to somebody who is in a room already. Others wait for their turn.
TEST_F(PushesTest, Invitations) {
  LiveForEver::Make();
  // Waits up to half a second, because the window may take some frames to open. The negative case
  // spends all of that time.
  const auto isAsked = [this] { return RunUntil([] { return static_cast<bool>(TishiSelectUI::Instance); }, 0.5); };
  const auto invite = [&](int friendId) {
    Push(54, Format(R"({{"tp":1,"roomType":11,"inviteid":{},"userName":"<b>墨","grid":12}})", friendId));
    return isAsked();
  };
  // Any grid above 0 means that he sits in a room, and the invitation is dropped rather than kept
  // for later.
  GameCache::RoomInfo->grid = 3;
  EXPECT_FALSE(invite(7));
  GameCache::RoomInfo->grid = 0;
  // The second invitation from 7 comes while his first is still open and adds no question, so
  // three pushes make two windows. For the later ones invite is true because the first window is
  // still there.
  for (const int friendId : {7, 8, 7}) EXPECT_TRUE(invite(friendId));
  int asked = 0;
  for (; isAsked(); ++asked) {
    EXPECT_EQ(std::ranges::count_if(GameCache::UIParent->Children(),
                                    [](const SceneObject* window) { return window->Get<TishiSelectUI>() != nullptr; }),
              1);
    // The closed window needs frames to go away, or the next isAsked could find it again and count
    // it twice.
    TishiSelectUI::Instance->Close();
    RunFrames(2);
  }
  EXPECT_EQ(asked, 2);
}

TEST_F(PushesTest, Progress) {
  // Only 7 is new against the "3,1" from SetUp, so it alone is to be shown. Known counters are
  // merged one by one, and "other" is not taken over.
  EXPECT_THAT(Push(20, R"({"achive":{"completeAchieve":"3,1;7,2","achieveLv":2,"other":1}})"),
              ElementsAre("AchieveChange"));
  EXPECT_THAT(Me().lastRoleInfo.showAchieveIds, ElementsAre(7));
  EXPECT_EQ(Me().roleAchive["achieveLv"], Json("2")) << "counters are texts";
  EXPECT_FALSE(Me().roleAchive.Has("other"));
  EXPECT_THAT(Push(20, R"({"daytask":"{\"live\":40,\"refush\":1,\"other\":1}"})"), ElementsAre("DayTaskChange"));
  EXPECT_TRUE(Me().roleDayTask.Has("other")) << "replaced whole";
  EXPECT_THAT(Push(21, "{}"), ElementsAre("TrinketChange"));
  EXPECT_THAT(Push(22, "{}"), IsEmpty());
  // The first number of refreshinfo becomes anumber, so "5,1" gives 5.
  EXPECT_THAT(Push(22, R"({"activityid":2,"refreshinfo":"5,1","candraw":"1"})"), ElementsAre("CommonActivityChange"));
  EXPECT_EQ(Me().anumber, 5);
  // An empty candraw is no news, so the "1" from before stays.
  Push(22, R"({"activityid":2,"candraw":""})");
  EXPECT_EQ(Me().CommonActivityDataList[2].canDraw, "1");
  // The order of the topics is fixed by the handler: ConfigChange comes first although dayConfig
  // stands first in the message.
  EXPECT_THAT(Push(25, R"({"dayConfig":{"sign":1},"config":{"sign7":"1;0;"}})"),
              ElementsAre("ConfigChange", "DayConfigChange"));
  EXPECT_THAT(Push(28, R"({"ainfo":{"sign":"1","refush":1}})"), ElementsAre("ActivityChange"));
  EXPECT_FALSE(Me().ainfo.Has("refush"));
  EXPECT_THAT(Push(63, R"({"id":9,"name":"墨队"})"), ElementsAre("GuildInfoChange"));
  // An id of 0 empties the guild, so the name from the push before must be gone as well.
  Push(63, R"({"id":0})");
  EXPECT_EQ(GameCache::MyGuild->Name, "") << "he has left";
}

}  // namespace
