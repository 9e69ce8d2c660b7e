#include "core/GameCache.h"
#include "engine/device/device.h"
#include "engine/nav/nav.h"
#include "engine/physics/physics.h"
#include "engine/ui/pointer.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/model/AnimatorController.h"
#include "tests/fight/FightFixture.h"

namespace {

TEST_F(FightPictures, FromTheMapToTheFirstSteps) {
  Enter();
  Shoot("fight_go");
  const Vec3 start = Player().Position();
  Player().MoveIng(JoystickState::移动, {0, 100});
  RunSeconds(1);
  Shoot("fight_run");
  EXPECT_GT(glm::distance(Player().Position(), start), 2);
  Player().PlayerJump();
  RunSeconds(0.4);
  Shoot("fight_jump");
  RunSeconds(1.5);
  Player().AddChangeModeMsgToCache();
  RunSeconds(0.5);
  EXPECT_EQ(Player().PlayerInfo->Form(), SelfMode::墨鱼);
  Shoot("fight_fish");
  EXPECT_TRUE(Physics::Ray(Player().Position(), -Up, 0.1f)) << "it lies on the ground, not in it";
  TakeLog();
}

// Fingers on the fight's screen, as on a phone; then the same with keys.
TEST_F(FightPictures, ThumbsAndKeysPlay) {
  Enter();
  const FightBaseUI& screen = *FightBaseUI::BInstance;
  const auto at = [](const Ref<UIWrapper>& node) { return Pointers::PixelOf(node->Object()); };
  const Vec3 start = Player().Position(), ahead = Player().Object().ForwardAxis();
  const float ink = Player().PlayerInfo->Ink.Cur;

  const Vec2 stick(200, 200), fire = at(screen.UIFight);
  Pointers::Down(1, stick);
  Pointers::Move(1, stick + Vec2(0, 90));
  Pointers::Down(2, fire);
  for (int i = 0; i < 20; ++i) {
    Pointers::Move(2, fire + Vec2(-8 * i, 0));
    RunFrames();
  }
  Shoot("thumbs");
  EXPECT_GT(glm::distance(Player().Position(), start), 1);
  EXPECT_LT(glm::dot(Player().Object().ForwardAxis(), ahead), 0.98f) << "the finger that fires also aims";
  EXPECT_LT(Player().PlayerInfo->Ink.Cur, ink);
  Pointers::Up(1);
  Pointers::Up(2);
  RunFrames(3);
  EXPECT_FALSE(Player().rpcPlayerManager->isMove);

  Keys::Press('s');
  Keys::Press('f');
  RunSeconds(0.5);
  EXPECT_TRUE(Player().rpcPlayerManager->isMove);
  EXPECT_TRUE(Player().AnimatorController->GetIsFire());
  Shoot("keys");
  Keys::Release('s');
  Keys::Release('f');
  RunSeconds(0.5);
  EXPECT_FALSE(Player().rpcPlayerManager->isMove);
  EXPECT_FALSE(Player().AnimatorController->GetIsFire());
  constexpr int Space = 32, Shift = 1073742049;
  Keys::Press(Space);
  RunSeconds(0.4);
  Keys::Release(Space);
  EXPECT_GT(Player().Position().y, start.y + 0.2f);
  RunSeconds(1.5);
  Keys::Press(Shift);
  RunFrames(2);
  Keys::Release(Shift);
  RunSeconds(0.5);
  EXPECT_EQ(Player().PlayerInfo->Form(), SelfMode::墨鱼);
  TakeLog();
}

TEST_F(FightTest, EveryStartLeadsToEveryOther) {
  Enter();
  const Ref<SceneObject> map = SceneObject::FindActive("Map");
  const Vec3 first = map->Find("Start1")->Position();
  for (int start = 2; start <= 8; ++start) {
    const Vec3 other = map->Find(Format("Start{}", start))->Position();
    EXPECT_TRUE(Nav::Reachable(first, other) && Nav::Reachable(other, first)) << start;
  }
  TakeLog();
}

}  // namespace
