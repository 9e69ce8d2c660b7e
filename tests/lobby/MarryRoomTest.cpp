// The rooms in which found matches gather, and how their fights begin.
#include "core/LiveForEver.h"
#include "data/CharacterRecords.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "engine/ui/widgets.h"
#include "lobby/marry/FightLDMarryRoomUI.h"
#include "tests/Fixture.h"
#include "tests/net/OtherPlayer.h"
#include "ui/Msg.h"

namespace {

// Tests the window in which a found match gathers. Most tests run without a server: Tell makes up
// the news of a whole room, Push writes them into GameCache::RoomInfo and passes them to the
// window, and the tests read plates, figures and the clock. The room must be told before Open, as
// the window is filled from it. The last test uses a host process and two players instead, to
// check who may start the fight.
constexpr int Own = 7, Turf = 1, Brawl = 3;

// Makes a role with just what the window reads, without a login. Own is also the role's number, so
// the player sits in the first seat of each room told here.
class MarryRoomTest : public ClientTest {
 protected:
  void SetUp() override {
    ClientTest::SetUp();
    LiveForEver::Make();
    LoadTables();
    GameCache::ControllerAssetBundle = Bundle::Open(Files::Shipped() + "/Controllers/OverrideController.rs");
    // Inside this namespace Own is the number above; the leading colons reach the template of the
    // same name.
    GameCache::GameUserInfo = ::Own<Role>::Make();
    GameCache::GameUserInfo->roleInfo = ::Own<RoleInfo>::Make();
    GameCache::GameUserInfo->roleId = Own;
    // Stored out of order, so that a list that merely copies the pages can be told from one that
    // sorts them.
    for (const int page : {3, 1, 2}) {
      CharacterRunePage& chips = GameCache::GameUserInfo->CharacterRunePageList.emplace_back();
      chips.Page = page, chips.Lock = 1, chips.PageName = Format("第{}页", page);
    }
    GameCache::RoomMode = {Turf, Brawl};
  }
  // The second seat's is the owner.
  static void Tell(int style, std::initializer_list<int> seats) {
    Json users = Json::List({});
    // Seat 1 gets gid 7, the player's own, and seat 5 gets 11. Only seat 4 isn't ready, which is
    // why tests that need an unready player include it.
    for (const int seat : seats)
      users.Add(Json::Of({{"gid", Own + seat - 1},
                          {"loc", seat},
                          {"ready", seat != 4},
                          {"info", Format("{}号;{};{};{};3;0", seat, 1 + seat % 2, seat % 4, seat % 3)},
                          {"equipIds", Format("101,{}", 10001 + seat % 4)}}));
    Push(Json::Of({{"grid", 12},
                   {"roomNum", 1204},
                   {"roomName", "匹配赛"},
                   {"model", style},
                   {"map", 201},
                   {"maps", style == Turf ? "201,202" : "221,222"},
                   {"ownerId", Own + 1},
                   {"colors", "0,1,3"},
                   {"users", users}}));
  }
  static void Push(const Json& news) {
    // The data change first, so that the window finds the new state when it is told.
    GameCache::RoomInfo->UpdateInfo(news);
    FightMarryRoomUI::RoomChange(news);
  }
  // The brawl's window also appears as FightMarryRoomUI::Instance, so one wait serves both. It
  // keeps its own kind of view, though: a cast of View() must fit the show function used here.
  bool Open(void (*show)(std::function<void()>) = FightMarryRoomUI::Show) {
    show({});
    return RunUntil([] { return static_cast<bool>(FightMarryRoomUI::Instance); });
  }
  // Valid only while a window is open, so tests call it after Open has succeeded.
  static const MarryRoomMono& View() { return *FightMarryRoomUI::Instance->View; }
  // Of all seats: "-" nobody, "o" the owner, "r" ready, "w" not yet.
  static std::string Plates(const std::vector<Ref<RoomInfoUserInfoMono>>& plates) {
    // The order of the cases matters: a hidden plate counts as empty whatever its signs say, and
    // an owner without the ready sign reads as "w", not "o".
    std::string text;
    for (const Ref<RoomInfoUserInfoMono>& plate : plates)
      text += !plate->Object().Active()                                  ? "-"
              : plate->InfoOwner->IsShow() && plate->InfoReady->IsShow() ? "o"
              : plate->InfoReady->IsShow()                               ? "r"
                                                                         : "w";
    return text;
  }
  static int Figures(const char* stage) {
    int count = 0;
    // Returning true lets the walk go on, so figures at any depth of the stage are counted.
    SceneObject::FindActive(stage)->Walk([&](SceneObject& node) {
      count += node.Name() == "Boy(Clone)" || node.Name() == "Girl(Clone)";
      return true;
    });
    return count;
  }
};

TEST_F(MarryRoomTest, ShowsWhoFightsWhom) {
  Tell(Turf, {1, 2, 4, 5});
  ASSERT_TRUE(Open());
  RunFrames(2);
  const auto& plates = static_cast<const FightMarryRoomUIMono&>(View()).userInfo;
  // Eight plates, one for each seat: 1 is ready, 2 owns the room, 3 is empty, 4 isn't ready, 5 is
  // ready, and 6 to 8 are empty.
  EXPECT_EQ(Plates(plates), "ro-wr---");
  EXPECT_EQ(plates[3]->InfoName->text, "4号");
  EXPECT_EQ(View().RoomNameIDText->text, "12");
  EXPECT_TRUE(View().MapIcon1->Object().Active() && View().MapIcon2->Object().Active());
  // News with tp 5 take one player out; gid 11 is the one in seat 5.
  Push(Json::Of({{"tp", 5}, {"gid", Own + 4}}));
  RunFrames(2);
  EXPECT_EQ(Plates(plates), "ro-w----");
  EXPECT_EQ(Figures("RoomInfoPlatform"), 4) << "his figure stays";
  Push(Json::Of({{"tp", 5}, {"gid", Own}}));
  RunFrames(2);
  EXPECT_FALSE(FightMarryRoomUI::Instance) << "he is out himself";
  TakeLog();
}

TEST_F(MarryRoomTest, EverybodyInABrawlHasAStand) {
  Tell(Brawl, {1, 2, 5});
  ASSERT_TRUE(Open(FightLDMarryRoomUI::Show));
  RunFrames(2);
  const auto& view = static_cast<const FightLDMarryRoomUIMono&>(View());
  // A brawl has six stands. With 1, 2 and 5 taken, the places left to change to are 3, 4 and 6.
  EXPECT_EQ(Plates(view.NameInfoList), "ro--r-");
  std::string free;
  for (const Ref<LuanDouChangeLoc>& place : view.LuanDouChangeLocs)
    if (place->Object().Active()) free += std::to_string(place->Loc);
  EXPECT_EQ(free, "346");
  EXPECT_EQ(view.NameInfoList[4]->InfoImage->colour, TeamColours::GetDLDQxColor(5).ToColor());
  Push(Json::Of({{"tp", 5}, {"gid", Own + 4}}));
  RunFrames(2);
  // Three figures become two: unlike in the room of two teams, the figure leaves with its player.
  EXPECT_EQ(Figures("LuandouRoomInfoPlatform"), 2);
  TakeLog();
}

TEST_F(MarryRoomTest, TheClockRunsOnce) {
  Tell(Turf, {1, 2});
  ASSERT_TRUE(Open());
  RunSeconds(2.5);
  // The clock starts at 20 and shows begun seconds: after 2.5 seconds 17.5 are left, shown as 18.
  EXPECT_EQ(View()._originText->text(), "18");
  Tell(Turf, {1, 2, 3});
  RunSeconds(1);
  // After 3.5 seconds 16.5 are left. Had the second Tell started the clock again, it would show
  // more than before.
  EXPECT_EQ(View()._originText->text(), "17");
  // Nobody is kept in a room whose fight doesn't come.
  RunSeconds(17 + 16);
  // The 17 seconds use up the clock, and within 16 more the window must have closed by itself.
  EXPECT_FALSE(FightMarryRoomUI::Instance);
  TakeLog();
}

TEST_F(MarryRoomTest, ChipsAreListedByTheirPages) {
  Tell(Turf, {1, 2});
  ASSERT_TRUE(Open());
  RunFrames(2);
  // Page 1 is the chosen one although page 3 is stored first.
  EXPECT_EQ(View().RuneTypeCnText->text, "第1页");
  const auto names = [] {
    std::string text;
    for (const Ref<RoomRuneItemMono>& item : View().RuneContent->Object().AllBelow<RoomRuneItemMono>())
      text += item->RuneName->text;
    return text;
  };
  View().RuneBtn->Click();
  // The entries don't have to be there right after the click, so the test waits for the first
  // before it compares all.
  EXPECT_TRUE(RunUntil([&] { return !names().empty(); }));
  EXPECT_EQ(names(), "第1页第2页第3页");
  EXPECT_FLOAT_EQ(View().RuneSelectBg->Size().y, 370);
  EXPECT_FLOAT_EQ(View().RuneSelectBg->AnchoredPosition().y, -140);
  // The same button closes the list again.
  View().RuneBtn->Click();
  EXPECT_FALSE(View().RuneSelect->IsShow());
  TakeLog();
}

TEST_F(MarryRoomTest, TellsWhatHasRunOut) {
  const auto notice = [](const char* name) {
    return Json::Of({{"oen", name}, {"oeid", 10001}, {"oes", 1}, {"oety", 1}});
  };
  GameCache::outTimeItem = {notice("彩虹机枪"), notice("浪花机枪")};
  Tell(Turf, {1, 2});
  ASSERT_TRUE(Open());
  // The notice comes with a delay: not yet after 1.5 seconds, but there after 2.5. Two seconds
  // later both entries must be gone from the list.
  RunSeconds(1.5);
  EXPECT_FALSE(Msg::Instance);
  RunSeconds(1);
  EXPECT_TRUE(Msg::Instance);
  RunSeconds(2);
  EXPECT_TRUE(GameCache::outTimeItem.empty());
  TakeLog();
}

class MarryRoomPictures : public MarryRoomTest {
 protected:
  // Set in the constructor because SetUp runs after it and has to find the choice made.
  MarryRoomPictures() { drawing = true; }
};

TEST_F(MarryRoomPictures, All) {
  Tell(Turf, {1, 2, 3, 4, 5, 6, 7, 8});
  ASSERT_TRUE(Open());
  RunSeconds(1.3);
  Shoot("matched");
  View().RuneBtn->Click();
  RunSeconds(0.5);
  Shoot("matched_chips");
  FightMarryRoomUI::Instance->Close();
  RunFrames(2);
  // The brawl is told into the same RoomInfo, so the first room's state has to go before it.
  GameCache::RoomInfo->Clean();
  Tell(Brawl, {1, 2, 3, 5, 6});
  ASSERT_TRUE(Open(FightLDMarryRoomUI::Show));
  RunSeconds(1.3);
  Shoot("matched_brawl");
  TakeLog();
}

// Two teams of one find each other; the owner of their room starts the fight for both.
TEST(FoundMatch, ItsOwnerStartsTheFight) {
  constexpr int ByName = 70, Room = 12, Found = 6, Starts = 9;
  const HostProcess host({"--rules", R"([{"on": "later", "do": "hurry:2"}])"});  // soon, but not before he asks
  OtherPlayer anna(host, "anna"), ben(host, "ben");
  const auto ask = [](OtherPlayer& player, const char* name, const Json& request) {
    return player.Ask(ByName, Json::Of({{"tp", name}, {"param", request}}))["succ"].Int();
  };
  const auto hears = [](OtherPlayer& player, const char* key, int value) {
    // Waits at most 600 * 20 ms = 12 seconds. Only the last news of the room are looked at, so a
    // value that newer news replace in between can be missed.
    for (int tries = 0; tries < 600 && player.Last(Room)[key].Int() != value; ++tries)
      std::this_thread::sleep_for(std::chrono::milliseconds(20));
    return player.Last(Room)[key].Int() == value;
  };
  for (OtherPlayer* const player : {&anna, &ben})
    EXPECT_EQ(ask(*player, "OprMarryInfo", Json::Of({{"opr", 21}, {"mtp", Turf}})), 1);
  // Anna owns her team but has no opponents yet, so her request is refused; the same request
  // succeeds below once a match is found.
  EXPECT_EQ(ask(anna, "ReadyBeginGame", Json::Of({{"tp", 2}})), 0) << "nobody is there to fight";
  for (OtherPlayer* const player : {&anna, &ben}) ask(*player, "OprMarryInfo", Json::Of({{"opr", 8}}));
  ASSERT_TRUE(hears(anna, "state", Found) && hears(ben, "state", Found));
  const Json room = anna.Last(Room);
  EXPECT_EQ(ben.Last(Room)["grid"].Int(), room["grid"].Int());
  // The chosen map has to be one of those offered.
  EXPECT_THAT(room["maps"].String(), testing::HasSubstr(room["map"].String()));
  // Either of the two may become the owner, so the roles are taken from the news and not from the
  // order of joining.
  const bool isAnnas = room["ownerId"].Int() == anna.id;
  OtherPlayer &owner = isAnnas ? anna : ben, &guest = isAnnas ? ben : anna;
  EXPECT_EQ(ask(guest, "ReadyBeginGame", Json::Of({{"tp", 2}})), 0);
  EXPECT_EQ(ask(owner, "ReadyBeginGame", Json::Of({{"tp", 2}})), 1);
  // The owner's request is granted, but that alone doesn't begin the fight; both hear of it after
  // his "start" message.
  EXPECT_NE(guest.Last(Room)["tp"].Int(), Starts);
  owner.Says(ByName, Json::Of({{"tp", "d"}, {"param", Json::Of({{"info", "start:1,2"}})}}));
  EXPECT_TRUE(hears(anna, "tp", Starts) && hears(ben, "tp", Starts));
}

}  // namespace
