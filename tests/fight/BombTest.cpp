#include "engine/physics/colliders.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/skills/BaseSkill.h"
#include "tests/fight/FightFixture.h"

namespace {

std::function<bool()> Shown(const char* name) {
  return [name] { return SceneObject::FindActive(name) != nullptr; };
}

// The grenade that comes with the weapon, at an enemy's feet.
TEST_F(FightPictures, AGrenadeBurstsInInkAndHurts) {
  Enter();
  PlayerInfo& own = *Player().PlayerInfo;
  PlayerControllerManager& enemy = *GameCache::GetPlayerPCM(-2);
  own.BombFillAmount = 1;
  CameraFlowFighting::Instance->SetCameraAngel({0, -60});
  RunSeconds(0.5);
  ASSERT_TRUE(Press(FightBaseUI::BInstance->UIBomb->Object()));
  EXPECT_LT(own.BombFillAmount, 0.1f);
  RunSeconds(0.2);
  Shoot("grenade_throw");
  ASSERT_TRUE(RunUntil(Shown("bomb_ink(Clone)")));
  const Ref<SceneObject> bomb = SceneObject::FindActive("bomb_ink(Clone)");
  RunSeconds(0.3);
  Shoot("grenade_flies");
  RunSeconds(1);
  enemy.mCharactrerController->Teleport(bomb->Position() + Vec3(0.8f, 0, 0));
  RunFrames(2);
  Shoot("grenade_lies");
  const float before = enemy.PlayerInfo->Hp->Cur();
  ASSERT_TRUE(RunUntil(Shown("burst_ink(Clone)")));
  RunFrames(3);
  Shoot("grenade_bursts");
  EXPECT_LT(enemy.PlayerInfo->Hp->Cur(), before);
  EXPECT_EQ(enemy.PlayerInfo->AttackID(), Own);
  RunSeconds(1);
  Shoot("grenade_ink");
  EXPECT_GT(own.AddMoScroe, 0);
  EXPECT_FALSE(bomb->Active());
  TakeLog();
}

}  // namespace
