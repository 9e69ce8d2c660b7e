// The older way to a match: pick what to play, call the team something, look for a match and stop that again.
#include <unistd.h>

#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/RoomInfo.h"
#include "engine/ui/widgets.h"
#include "lobby/marry/FightMarryRoomUI.h"
#include "lobby/marry/FightMarryUI.h"
#include "lobby/marry/FightModeSelUI.h"
#include "lobby/marry/FightTeamUI.h"
#include "lobby/marry/OprMarry.h"
#include "tests/net/GuestTest.h"
#include "tests/net/OtherPlayer.h"

namespace {

// Goes from the choice of a mode to a found match against a host process, in two ways.
// SmallTeamTest clicks through the screens as the player and waits for windows to come and go;
// SmallTeams has no screens and lets two other players send the requests themselves. In both, the
// hurry rule given to the host decides how long a search lasts: a low number leaves time to stop
// it, a high one brings the match soon. The rule has to be set before the search starts.
class SmallTeamTest : public GuestTest {
 protected:
  // Takes a pointer to a member, so a test can name a button without touching the view. The result
  // is a bool because ASSERT_TRUE can return only from a void function, which leaves the assertion
  // to the caller.
  bool Pick(Ref<UIWrapper> FightModeSelUIMono::* button) {
    ((*FightModeSelUI::Instance->View).*button)->Click();
    return RunUntil([] { return FightTeamUI::Instance && FightTeamUI::Instance->View->StartBtn->IsShow(); });
  }
  void SetUp() override {
    GuestTest::SetUp();
    // A fatal failure in SetUp makes the framework skip the test's body, so the tests can rely on
    // the mode screen being there.
    ASSERT_TRUE(Play());
    FightModeSelUI::Show();
    ASSERT_TRUE(RunUntil([] { return FightModeSelUI::Instance && FightModeSelUI::Instance->rantp2; }));
  }
};

TEST_F(SmallTeamTest, ItsOwnerNamesIt) {
  ASSERT_TRUE(Pick(&FightModeSelUIMono::MatchBtn));
  // Ten Chinese characters and ten letters make 20 characters, though 40 bytes in UTF-8. This must
  // be accepted as it is; with one more letter it must not be.
  const std::string longest = "十个汉字也是十个字母abcdefghij";
  std::vector<std::string> names{GameCache::RoomInfo->name};
  GameDelegateMgr::RegRoomChange(scope, [&](const Json&) {
    // News of the room that leaves the name alone adds nothing, so the list holds changes only.
    if (names.back() != GameCache::RoomInfo->name) names.push_back(GameCache::RoomInfo->name);
  });
  for (const std::string& typed :
       {std::string(), std::string("   "), std::string("  小墨的船员 "), longest + "k", longest}) {
    InputField& field = *FightTeamUI::Instance->View->InputRoomName;
    field.Set(typed);
    field.ended(typed);
  }
  ASSERT_TRUE(RunUntil([&] { return names.back() == longest; }));
  // The name at the start, the one typed with blanks around it, and the longest. The empty one and
  // the blanks must not have become names.
  EXPECT_EQ(names.size(), 3u) << names[1];
}

TEST_F(SmallTeamTest, AMatchIsLookedForUntilItIsFound) {
  host.Rule("later", "hurry:0.2");  // time enough to change one's mind
  ASSERT_TRUE(Pick(&FightModeSelUIMono::RanDomBtn1));
  EXPECT_FALSE(FightModeSelUI::Instance->Window()->IsShow());
  const auto start = [this] {
    RunSeconds(2.1f);
    FightTeamUI::Instance->DoStart();
    return RunUntil([] { return static_cast<bool>(FightMarryUI::Instance); });
  };
  ASSERT_TRUE(start());
  RunSeconds(0.1);
  FightMarryUI::Instance->View->ExcBtn->Click();
  ASSERT_TRUE(RunUntil([] { return !FightMarryUI::Instance; }));
  EXPECT_TRUE(FightTeamUI::Instance);
  host.ClearRules();
  host.Rule("later", "hurry:8");
  ASSERT_TRUE(start());
  // The room has to come and both earlier windows have to go; waiting for the room alone could
  // pass with one of them still open.
  ASSERT_TRUE(RunUntil([] { return FightMarryRoomUI::Instance && !FightTeamUI::Instance && !FightMarryUI::Instance; }));
  EXPECT_EQ(GameCache::RoomInfo->RoomUserList.size(), 8u);
  TakeLog();
}

TEST_F(SmallTeamTest, WhoLeavesItPicksAgain) {
  ASSERT_TRUE(Pick(&FightModeSelUIMono::RanDomBtn2));
  EXPECT_FALSE(FightTeamUI::Instance->View->Item7->IsShow()) << "in a brawl three stand together";
  FightTeamUI::Instance->View->BackBtn->Click();
  ASSERT_TRUE(RunUntil([] { return !FightTeamUI::Instance; }));
  EXPECT_TRUE(FightModeSelUI::Instance->Window()->IsShow());
  // The number of the room may be cleared later than the window closes, so it is waited for rather
  // than read at once.
  EXPECT_TRUE(RunUntil([] { return GameCache::RoomInfo->grid == 0; }));
}

// Numbers of messages: requests that carry their operation's name in tp go out under ByName, news
// of rooms comes in under Rooms, and invitations go out under Teams.
constexpr int ByName = 70, Rooms = 12, Teams = 29;

struct SmallTeams : testing::Test {
  // Declared before the players, who are built with it; members are destroyed in reverse order, so
  // it also outlives them.
  HostProcess host;
  OtherPlayer anna{host, "anna"}, berta{host, "berta"};

  static Json Ask(OtherPlayer& player, OprMarry_Tpye opr, Json more = Json::Of({})) {
    more.Set("opr", static_cast<int>(opr));
    return player.Ask(ByName, Json::Of({{"tp", "OprMarryInfo"}, {"param", more}}));
  }
  static bool Does(OtherPlayer& player, OprMarry_Tpye opr, Json more = Json::Of({})) {
    return Ask(player, opr, std::move(more))["succ"].Int() == 1;
  }
};

TEST_F(SmallTeams, TwoThatLookForTheSameFightEachOther) {
  constexpr int Found = 6;
  host.Rule("later", "hurry:4");
  for (OtherPlayer* const player : {&anna, &berta})
    ASSERT_TRUE(Does(*player, OprMarry_Tpye::创建队伍, Json::Of({{"mtp", 1}})));
  for (OtherPlayer* const player : {&anna, &berta}) ASSERT_TRUE(Does(*player, OprMarry_Tpye::开始匹配));
  // Looks ten times a second for at most 10 seconds. If time runs out the test goes on, and the
  // checks below tell what is missing.
  for (int tries = 0; tries < 100 && berta.Last(Rooms)["state"].Int() != Found; ++tries) usleep(100000);
  const Json room = berta.Last(Rooms);
  EXPECT_EQ(room["grid"], anna.Last(Rooms)["grid"]);
  ASSERT_EQ(room["users"].Size(), 8u);
  std::map<int, int> sides;
  // Odd seats are one side and even ones the other: seat 3 gives 1, seat 4 gives 0.
  for (const Json& user : room["users"]) sides[user["gid"].Int()] = user["loc"].Int() % 2;
  EXPECT_NE(sides.at(anna.id), sides.at(berta.id));
}

TEST_F(SmallTeams, WhoIsInvitedComesAlongAndStays) {
  host.Rule("later", "hurry:8");
  Ask(anna, OprMarry_Tpye::创建队伍, Json::Of({{"mtp", 2}}));
  const Json team = Json::Of({{"grid", anna.Last(Rooms)["grid"]}});
  // Joining by the room's number alone must fail. The same request succeeds below, after the
  // invitation.
  EXPECT_FALSE(Does(berta, OprMarry_Tpye::加入队伍, team)) << "nobody has asked her";
  anna.Ask(Teams, Json::Of({{"tp", 7}, {"iid", berta.id}}));
  EXPECT_EQ(Ask(berta, OprMarry_Tpye::加入队伍, team)["mtp"].Int(), 2);
  EXPECT_FALSE(Does(anna, OprMarry_Tpye::开始匹配)) << "she isn't ready";
  EXPECT_TRUE(Does(berta, OprMarry_Tpye::准备取消准备, Json::Of({{"tp", 0}})));
  EXPECT_FALSE(Does(berta, OprMarry_Tpye::开始匹配)) << "it isn't hers";
  EXPECT_TRUE(Does(anna, OprMarry_Tpye::开始匹配));
  constexpr int TeamNews = 30;
  for (int tries = 0; tries < 100 && berta.Last(TeamNews).IsNull(); ++tries) usleep(100000);
  EXPECT_EQ(berta.Last(TeamNews)["users"].Size(), 2u) << "for the time after the fight";
}

}  // namespace
