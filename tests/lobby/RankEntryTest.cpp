// The older way into rank battles, as the player's step and what he has taken change it.
#include "core/LiveForEver.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Role.h"
#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "engine/ui/widgets.h"
#include "lobby/rankteam/RankModelSelectUI.h"
#include "tests/Fixture.h"

namespace {

using RankEntryTest = ClientTest;

TEST_F(RankEntryTest, OffersTheLowestRewardThatWaits) {
  LiveForEver::Make();
  LoadTables();
  GameCache::ControllerAssetBundle = Bundle::Open(Files::Shipped() + "/Controllers/OverrideController.rs");
  GameCache::GameUserInfo = Own<Role>::Make();
  Role& role = *GameCache::GameUserInfo;
  role.roleInfo = Own<RoleInfo>::Make();
  RankModelSelectUI::Show();
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(RankModelSelectUI::Instance); }));
  RunFrames(2);
  const RankModelSelectUIMono& view = *RankModelSelectUI::Instance->View;
  constexpr struct {
    int step;
    const char *taken, *says;
    bool waits;
  } Cases[] = {{0, "", "升至C阶奖励", false},
               {3, "", "升至C阶奖励", true},
               {3, "3,1", "升至C+阶奖励", true},
               {3, "1,2,3", "升至B+阶奖励", false},
               {9, "1,2,3,4,5,6,7,8,9", "已达最高阶", false}};
  for (const auto& one : Cases) {
    role.roleInfo->step = one.step;
    role.roleConfig = Json::Of({{"step", one.taken}});
    GameDelegateMgr::CallConfigChange();
    EXPECT_EQ(view.Bottom_BtnText->text, one.says) << one.taken;
    EXPECT_EQ(view.Bottom_Btn->Object().Find("Ui_Order_battle(Clone)")->ActiveSelf(), one.waits) << one.taken;
  }
}

}  // namespace
