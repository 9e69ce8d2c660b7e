/*
 * Ends a level when a fighter reaches the freed creature. Each frame it checks whether its guards
 * are gone, opens the cage, points the arrow at itself and waits for somebody to come near, which
 * passes the level. Hits and even death only lead to its health being filled up again. The arrow
 * is a component of its own that turns towards a stored point.
 */
#include "modes/GeniusEnemyCtrl.h"

#include "data/GameCache.h"
#include "fight/fighter/NearestFighter.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/FightingUI.h"
#include "modes/LevelController.h"
#include "modes/MonsterDieSummonObject.h"
#include "ui/EffectRecoveryManager.h"

static const RegisterComponent<GeniusEnemyCtrl> creature;
static const RegisterComponent<EffectLookAtTarget> arrow;

bool GeniusEnemyCtrl::IsFree() const {
  // A condition that isn't set up counts as met, so a creature without summoner and level is free
  // from the start.
  return (!monsterDieSummon || monsterDieSummon->IsActive()) &&
         (!LevelController::Instance || LevelController::Instance->IsClear());
}

void GeniusEnemyCtrl::OnFrame() {
  constexpr float Reach = 3;
  if (!ScenesManager::IsGameRun() || !IsFree()) return;
  // The active cage also marks that nothing was announced yet: once it is hidden, arrow and call
  // don't come again.
  if (Cage && Cage->ActiveSelf()) {
    Cage->SetActive(false);
    SetGuideTarget(Object());
    if (FightingUI::Instance) FightingUI::Instance->Call("笼子开了！走到小章鱼身边", 0, 4);
  }
  if (!NearestFighter(Position(), Reach)) return;
  SetGuideTarget(nullptr);
  if (FightingUI::Instance) FightingUI::Instance->MoveForwardStop();
  if (LevelController::Instance) LevelController::Instance->Pass();
}

void GeniusEnemyCtrl::Flinch() {
  MonsterCtrl::Flinch();
  // Each hit restarts the wait, so the health comes back one second after the last hit and not
  // between two.
  heal.Stop();
  heal = After(1, [this] { SetBlood(); });
}

void GeniusEnemyCtrl::SetBlood() { Hp->ReliveHp(); }

// It is back at once: a level needs its end.
void GeniusEnemyCtrl::Die() {
  EffectToTfPosition(DeathEffect, GameCache::MainPlayer()->PlayerInfo->SelfTrueColor());
  DeathDropItem();
  // The refill happens right here, so one still waiting from an earlier hit is dropped.
  heal.Stop();
  SetBlood();
}

void GeniusEnemyCtrl::SetGuideTarget(Ref<SceneObject> target) {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  if (!own) return;
  Ref<EffectLookAtTarget> pointer = own->Object().GetBelow<EffectLookAtTarget>();
  // The arrow is made at the first call and then reused. A call without target only hides it and
  // leaves the stored point alone.
  if (!pointer) {
    const Ref<SceneObject> effect =
        EffectRecoveryManager::ShowOn(own->Object(), EffectRecoveryManager::GetEffectObject("jiantou_fangxiang"), Up);
    if (!effect) return;
    pointer = effect->GetOrAdd<EffectLookAtTarget>();
  }
  if (target) pointer->SetTarget(*target);
  pointer->Object().SetActive(static_cast<bool>(target));
}

void EffectLookAtTarget::OnLateFrame() {
  // The target is taken at the arrow's own height, so that it turns level and never tilts. Right
  // above the target no direction is left, and it keeps its last one.
  const Vec3 way = Vec3(TargetXZ.x, Position().y, TargetXZ.y) - Position();
  if (way != Vec3(0)) Object().SetRotation(LookRotation(way));
}
