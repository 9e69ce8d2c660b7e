// Whichever way leads out of a fight, nothing of it goes on, and the next one is whole.
#include "core/GameDelegateMgr.h"
#include "data/RoomInfo.h"
#include "engine/base/json.h"
#include "fight/flow/Fight.h"
#include "fight/flow/MapAction.h"
#include "fight/settlement/FightResult3C.h"
#include "tests/fight/FightFixture.h"
#include "ui/TishiSelectUI.h"

namespace {

struct Way {
  const char* name;
  void (*leave)();
  GammeScenesStat to = GammeScenesStat::主城;
};

void PrintTo(const Way& way, std::ostream* out) { *out << way.name; }

constexpr Way Ways[] = {
    {"Result", FightResult3C::ExitToRoom},
    {"Leave", GameCache::LeaveFight},
    {"ThrownOut",
     [] {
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
  const Ref<PlayerControllerManager> before = Player();
  GetParam().leave();
  if (GetParam().to != GammeScenesStat::战斗) {
    ASSERT_TRUE(RunUntil([this] {
      if (TishiSelectUI::Instance) Press("Canvas/UIParent/TishiSelect(Clone)/Root/Cancel");  // don't try again
      return MapAction::gGammeScenesStat == GetParam().to && !MapAction::gLoadingUIShow;
    }));
    EXPECT_FALSE(Fight::Now());
    EXPECT_FALSE(GameCache::MainPlayer());
    EXPECT_TRUE(GameCache::playerDic.empty() && GameCache::RobotDic.empty());
  }
  if (!GameCache::GameUserInfo) LogIn();
  MakeRoom();
  Enter();
  EXPECT_FALSE(before);
  EXPECT_EQ(GameCache::playerDic.size(), 4u);
  TakeLog();
}
INSTANTIATE_TEST_SUITE_P(, WaysOutTest, testing::ValuesIn(Ways), [](const auto& way) { return way.param.name; });

}  // namespace
