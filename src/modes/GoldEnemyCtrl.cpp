/*
 * Lets a treasure spin until the own fighter comes near or TakeBy is called from elsewhere, then
 * flies it into the taker and pays. TakeBy fixes the taker and the curve; from then on OnFrame
 * hands over to Fly, which follows the taker for half a second. At the end it pays, according to
 * its kind, and destroys itself.
 */
#include "modes/GoldEnemyCtrl.h"

#include "data/GameCache.h"
#include "data/Skill.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/hud/FightingUI.h"
#include "fight/monsters/MonstersManager.h"
#include "modes/LevelController.h"
#include "ui/AudioManager.h"
#include "ui/EffectRecoveryManager.h"

static const RegisterComponent<GoldEnemyCtrl> registered;

namespace {
constexpr float FlightTime = 0.5f;
constexpr float Chest = 1.5f;  // above the feet
constexpr int TornadoSkill = 5000005;
}  // namespace

void GoldEnemyCtrl::TakeBy(PlayerInfo& fighter) {
  constexpr int Sound = 60070;
  // The first taker keeps it; later calls change nothing.
  if (taker) return;
  taker = fighter;
  AudioManager::PlayAudio(Sound);
  trailObj = EffectRecoveryManager::ShowOn(Object(), EffectRecoveryManager::GetEffectObject("Jb_Effect_Trail"));
  const float side = Random::Range(0, 2) ? 1.0f : -1.0f;
  const auto swing = [side](float way) {
    return Vec3(side * (way + Random::Range(0.0f, 0.5f)), 1.6f, side * (way + Random::Range(0.0f, 0.5f)));
  };
  way = {.p0 = Position(), .p1 = swing(2), .p2 = swing(1), .p3 = fighter.pcm->Position() + Up * Chest};
}

void GoldEnemyCtrl::OnFrame() {
  constexpr float Turning = 120;  // degrees a second
  Object().Turn(Turning * Time::Delta());
  // The time flown is asked too, because the taker may vanish on the way: Fly then still has to
  // run once more to finish.
  if (flown > 0 || taker) return Fly();
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  // Only the own fighter is tested here, and a dead one picks up nothing.
  if (own && !own->PlayerInfo->Hp->IsDie() && glm::distance(own->Position(), Position()) <= reach)
    TakeBy(*own->PlayerInfo);
}

// Gold is for all who play together; who left meanwhile gets nothing else.
void GoldEnemyCtrl::Fly() {
  flown += Time::Delta();
  if (flown < FlightTime && taker) {
    // The end of the curve moves with the fighter, so that it meets him even when he runs.
    way.p3 = taker->pcm->Position() + Up * Chest;
    Object().SetPosition(way.GetPointAtTime(flown / FlightTime));
    // It shrinks to about three quarters: after 0.5 seconds the scale is 1 - 0.5 * 0.5 = 0.75.
    return Object().SetLocalScale(1 - 0.5f * flown);
  }
  EffectRecoveryManager::ShowAt(Position(), EffectRecoveryManager::GetEffectObject("jinbi_shanshuo"));
  if (trailObj) trailObj->SetParent(nullptr);  // it fades behind it
  // A coin pays on every client that sees it land, even without a taker. The other kinds pay only
  // where the taker is the own fighter, so OnDestroyEnd may use taker for them unchecked.
  if (kind == Treasure::金币 || (taker && taker->IsMain())) OnDestroyEnd();
  SetEnabled(false);
  Object().Destroy();
}

void GoldEnemyCtrl::OnDestroyEnd() const {
  switch (kind) {
    case Treasure::金币:
      return MonstersManager::AddGold(1);
    case Treasure::钥匙:
      MonstersManager::AddGoldKey(1);
      // A key is counted and then reported to the level like a heart, with the place where it lay
      // when it was taken.
      [[fallthrough]];
    case Treasure::心跳:
      return LevelController::Find(*taker, kind, way.p0);
    case Treasure::龙卷风:
      taker->pcm->LendSkill(TornadoSkill);
      if (FightingUI::Instance) FightingUI::Instance->Call("捡到龙卷风！按住开火", 0);
  }
}
