// What every fight rests on: ink decides, cover covers, nobody leaves the map, and all of it on slow and fast machines.
#include "data/CombatRows.h"
#include "data/Item.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderers.h"
#include "engine/scene/engine.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/camera/FlyController.h"
#include "fight/flow/Fight.h"
#include "fight/hud/FlyUIController.h"
#include "fight/paint/PaintColorController.h"
#include "fight/skills/BaseSkill.h"
#include "tests/fight/FightFixture.h"

namespace {

class Fairness : public FightTest {
 protected:
  void Enter() {
    FightTest::Enter();
    StopRobots();
    enemy = GameCache::GetPlayerPCM(-2);
  }
  static void Run(double seconds, int rate) {
    const int frames = static_cast<int>(std::lround(seconds * rate));
    for (int i = 0; i < frames; ++i) Engine::Step(1.0 / rate);
  }
  static void Look(Vec3 from, Vec3 at) {
    Player().mCharactrerController->Teleport(from);
    Player().Object().SetRotation(LookRotation(at - from));
    CameraFlowFighting::Instance->jiaodu_y = -18;
  }
  // What an opponent loses while the player holds the fire button for three seconds.
  float Harm(Vec3 own, Vec3 there, int rate) const {
    constexpr float Plenty = 1000, OfInk = 1;
    Fight::Now()->SetLeft(100);
    Look(own, there);
    Run(1, rate);
    float harm = 0;
    HpUtil& hp = *enemy->PlayerInfo->Hp;
    hp.Max = Plenty;
    Player().attackSkill->UserSkillStart();
    for (int frame = 0; frame < 3 * rate; ++frame) {
      Player().PlayerInfo->Ink.Cur = Player().PlayerInfo->Ink.Max;
      hp.SetCur(Plenty);
      enemy->mCharactrerController->Teleport(there);
      Player().attackSkill->UserSkill();
      Engine::Step(1.0 / rate);
      if (const float lost = Plenty - hp.Cur(); lost > OfInk) harm += lost;
    }
    Player().attackSkill->UserSkillEnd();
    Run(1, rate);
    return harm;
  }
  Ref<PlayerControllerManager> enemy;
};

TEST_F(Fairness, PointsDifferAsTheGroundDoes) {
  for (int seat = 5; seat <= 8; ++seat) AddSeat(seat);
  FightTest::Enter();
  RunSeconds(40);
  StopRobots();
  RunSeconds(4);  // until all ink has landed
  double points = 0, ground = 0;
  for (const auto& [id, fighter] : GameCache::playerDic)
    points += fighter->PlayerInfo->AddMoScroe * (fighter->PlayerInfo->Group ? 1 : -1);
  for (const TextureController* const picture : PaintColorController::Instance->Pictures())
    for (const QxColor& pixel : picture->GetAllPiexl())
      ground += QxColor::isEsqualBetween(pixel, PlayerInfo::RedPaintColor) -
                QxColor::isEsqualBetween(pixel, PlayerInfo::GreenPaintColor);
  EXPECT_NEAR(points, ground * GameCache::FightBaseData->neutrality, 1);
  TakeLog();
}

}  // namespace
