// Whichever way leads out of a fight, nothing of it goes on, and the next one is whole.
#include "character/SetUI.h"
#include "core/MapAction.h"
#include "data/GameDelegateMgr.h"
#include "data/MapRows.h"
#include "data/RoomInfo.h"
#include "engine/base/json.h"
#include "engine/device/device.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/Fight.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/FightMenuUI.h"
#include "fight/hud/ReadyGo.h"
#include "fight/settlement/FightResult12.h"
#include "fight/settlement/FightResult3C.h"
#include "tests/fight/FightFixture.h"
#include "ui/TishiSelectUI.h"

namespace {

// One way to leave a fight and the place it should lead to, the main city unless told otherwise.
// As leave is a plain function pointer, the lambdas in the table can't capture anything.
struct Way {
  const char* name;
  void (*leave)();
  GammeScenesStat to = GammeScenesStat::主城;
};

// GoogleTest finds this by its name and prints the way's name in messages, where it would
// otherwise show the bytes of the struct.
void PrintTo(const Way& way, std::ostream* out) { *out << way.name; }

// The last way does nothing, so the second Enter of the test starts a new fight on top of the
// running one.
constexpr Way Ways[] = {
    {"Result", FightResult3C::ExitToRoom},
    {"Leave", GameCache::LeaveFight},
    {"ThrownOut",
     [] {
       // The room is emptied before the change is announced, so whoever hears of it already finds
       // no room.
       GameCache::RoomInfo->Clean();
       GameDelegateMgr::CallRoomChange(Json::Of({}));
     }},
    {"LostLink", MapAction::BackLogin, GammeScenesStat::登录界面},
    {"MissingScene", [] { MapAction::EnterMap(nullptr, "nowhere.nowhere"); }},
    {"NextFight", [] {}, GammeScenesStat::战斗},
};

class WaysOutTest : public FightTest, public testing::WithParamInterface<Way> {};

TEST_P(WaysOutTest, LeaveNothingBehind) {
  Enter();
  // The Ref doesn't keep the fighter alive. It turns false once he is destroyed, which is checked
  // after the next fight has begun.
  const Ref<PlayerControllerManager> before = Player();
  GetParam().leave();
  if (GetParam().to != GammeScenesStat::战斗) {
    // The condition also acts: on each look it presses Cancel if a question is open, as that would
    // hold up the way out.
    ASSERT_TRUE(RunUntil([this] {
      if (TishiSelectUI::Instance) Press("Canvas/UIParent/TishiSelect(Clone)/Root/Cancel");  // don't try again
      return MapAction::gGammeScenesStat == GetParam().to && !MapAction::gLoadingUIShow;
    }));
    EXPECT_FALSE(Fight::Now());
    EXPECT_FALSE(GameCache::MainPlayer());
    EXPECT_TRUE(GameCache::playerDic.empty() && GameCache::RobotDic.empty());
    EXPECT_TRUE(GameCache::RoomInfo->grid || GameCache::RoomInfo->MFightStyle() == FightStyle::默认);
  }
  // Some ways, such as the lost link, end at the login and may leave no user, and a room can't be
  // made without one.
  if (!GameCache::GameUserInfo) LogIn();
  MakeRoom();
  Enter();
  EXPECT_FALSE(before);
  // Exactly four fighters: anybody left over from the first fight would raise the number.
  EXPECT_EQ(GameCache::playerDic.size(), 4u);
  TakeLog();
}
// The names in the table become parts of the test names, so they must be unique and made of
// letters and digits.
INSTANTIATE_TEST_SUITE_P(, WaysOutTest, testing::ValuesIn(Ways), [](const auto& way) { return way.param.name; });

// Enters again without making a room, so the second fight starts from the seats that the first one
// left, with the player dead.
TEST_F(FightTest, WhoFellFightsInTheNextFightOfHisRoom) {
  Enter();
  Player().SendDieToSelf(-1, -1);
  ASSERT_TRUE(RunUntil([] { return Player().PlayerInfo->Hp->IsDie(); }));
  Enter();
  EXPECT_EQ(GameCache::playerDic.size(), 4u);
}

// Both are needed: the state alone could already name the city while the loading picture still
// covers it.
bool IsHome() { return MapAction::gGammeScenesStat == GammeScenesStat::主城 && !MapAction::gLoadingUIShow; }

TEST_F(FightTest, EscapeAndEnterLeadOut) {
  Enter();
  const auto key = [this](int key) {
    Keys::Press(key);
    RunFrames(2);
    Keys::Release(key);
    RunSeconds(0.7);  // windows come and go
  };
  // Takes the window by reference and so sees the static Instance change from frame to frame. A
  // copy would stay empty for ever.
  const auto opens = [this](const auto& window) { return RunUntil([&] { return static_cast<bool>(window); }); };
  key(Keys::Escape);
  ASSERT_TRUE(opens(FightMenuUI::Instance));
  key(Keys::Escape);
  EXPECT_FALSE(FightMenuUI::Instance) << "back in the fight";

  // The words with which a fight begins lie over the button and let fingers through.
  ReadyGo::Show();
  ASSERT_TRUE(RunUntil([] {
    const Ref<SceneObject> go = SceneObject::FindPath("Canvas/UIParent/readygo(Clone)/go");
    return go && go->Active();
  }));
  RunSeconds(0.4);
  ASSERT_TRUE(Press("Canvas/UIParent/fightpanel(Clone)/Set"));
  ASSERT_TRUE(opens(SetUI::Instance));
  RunSeconds(0.5);
  // Each press closes one window only: the first Escape shuts the settings, and the menu opens at
  // the second.
  key(Keys::Escape);
  EXPECT_FALSE(SetUI::Instance);
  key(Keys::Escape);
  ASSERT_TRUE(opens(FightMenuUI::Instance));
  ASSERT_TRUE(Press("Canvas/UIParent/FightMenu(Clone)/Panel/Leave"));
  ASSERT_TRUE(opens(TishiSelectUI::Instance));
  RunSeconds(0.7);
  // Escape answers the question with no, so the fight must still run. Further down Enter answers
  // it with yes and leads home.
  key(Keys::Escape);
  EXPECT_FALSE(TishiSelectUI::Instance);
  EXPECT_TRUE(ScenesManager::IsGameRun()) << "he changed his mind";
  key(Keys::Escape);
  ASSERT_TRUE(opens(FightMenuUI::Instance));
  RunSeconds(0.5);
  ASSERT_TRUE(Press("Canvas/UIParent/FightMenu(Clone)/Panel/Leave"));
  ASSERT_TRUE(opens(TishiSelectUI::Instance));
  RunSeconds(0.7);
  key(Keys::Enter);
  EXPECT_TRUE(RunUntil(IsHome));
  EXPECT_FALSE(Fight::Now() || FightMenuUI::Instance);
  TakeLog();
}

TEST_F(FightTest, TheResultMayGoWhileTheCameraRises) {
  Enter();
  FightResult12::Show();
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(FightResult12::Instance); }));
  RunFrames(5);
  FightResult12::Instance->Close();
  // Two more seconds pass after the page is closed, so that whatever it had started still gets its
  // turn without it.
  RunSeconds(2);
  TakeLog();
}

TEST_F(FightTest, TheMenuLeadsOutBeforeItRuns) {
  Load();
  // Calls Load and not Enter, to catch the time in which a fight exists but doesn't run yet. The
  // ASSERT_FALSE makes sure that this moment hasn't been missed.
  ASSERT_TRUE(RunUntil(FightMenuUI::HasFight, 120));
  ASSERT_FALSE(ScenesManager::IsGameRun());
  GameCache::LeaveFight();
  EXPECT_TRUE(RunUntil(IsHome));
  EXPECT_FALSE(Fight::Now());
  MakeRoom();
  Enter();
  TakeLog();
}

}  // namespace
