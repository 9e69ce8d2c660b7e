// Whoever is ready for a battle royale sees how long a match is looked for, and can stop that.
#include "data/GameCache.h"
#include "data/TeamInfo.h"
#include "engine/ui/widgets.h"
#include "lobby/team/DTSModelSelectUI.h"
#include "lobby/team/DTSRoomReadyUI.h"
#include "lobby/team/MarryUI.h"
#include "tests/net/GuestTest.h"

namespace {

using RoyaleTeamTest = GuestTest;

TEST_F(RoyaleTeamTest, ItsMatchIsLookedForUntilItsOwnerStopsThat) {
  host.Rule("later", "hurry:0.2");  // time enough to change one's mind
  ASSERT_TRUE(Play());
  DTSModelSelectUI::Show();
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(DTSModelSelectUI::Instance); }));
  DTSModelSelectUI::Instance->View->SoloBtn->Click();
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(DTSRoomReadyUI::Instance); }));
  for (int i = 0; i < 2; ++i) {
    DTSRoomReadyUI::Instance->View->Start->Click();
    ASSERT_TRUE(RunUntil([] { return static_cast<bool>(MarryUI::Instance); })) << i;
    RunSeconds(1.2f);
    UIWrapper& window = *MarryUI::Instance->Window();
    EXPECT_EQ(window["Time/Text"]->Object().Get<Text>()->text, "00:01");
    window["Exc"]->Click();
    ASSERT_TRUE(RunUntil([] { return !MarryUI::Instance; }));
    EXPECT_TRUE(DTSRoomReadyUI::Instance);
    RunSeconds(2.1f);
  }
  // A member can only wait.
  GameCache::TeamInfos->Toid = 1;
  GameCache::TeamInfos->State = static_cast<int>(RoomStatus::匹配中);
  MarryUI::Show();
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(MarryUI::Instance); }));
  EXPECT_FALSE((*MarryUI::Instance->Window())["Exc"]->IsShow());
}

}  // namespace
