/*
 * Bursts at several marked points at once, half a second after it is placed. InitWithBombInfo sets
 * it at the end position and runs DoBomb, which paints below the points, strikes the victims, and
 * leaves a recallable bubble at each point. If the caster is gone by then, it disappears without
 * effect.
 */
#include "fight/bombs/PaoYanbaoController.h"

#include "data/GameCache.h"
#include "fight/bombs/PaoPaoMarkController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/paint/QXFightRange.h"
#include "fight/skills/SkillMessage.h"

static const RegisterComponent<PaoYanbaoController> registered;

void PaoYanbaoController::InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) {
  BaseBombController::InitWithBombInfo(bomb, sound);
  FlyingBubble::GiveRadius(row);
  // Turns its up axis to PlayerDirction, which is used here as a direction, not as angles.
  Object().Place(bomb.SkillMsg->EndPos, FromTo(Up, bomb.SkillMsg->PlayerDirction));
  Run(DoBomb());
}

Routine PaoYanbaoController::DoBomb() {
  co_await Seconds(0.5);
  if (const Ref<PlayerControllerManager> caster = GameCache::GetPlayerPCM(bombInfo.AttackUserID)) {
    for (const Ref<SceneObject>& point : MarkPoints)
      QXFightRange::PaoPaoPaintWithRay(bombInfo, point->Position() + Up, *caster->PlayerInfo);
    // Victims are struck in one go, outside the loops over the points, so more points don't
    // multiply the calls.
    StrikeAll(Victims(*caster->PlayerInfo));
    for (const Ref<SceneObject>& point : MarkPoints) {
      PaoPaoMarkController::AddHuixuanSign(bombInfo, point->Position());
      if (const Ref<SceneObject> burst = ShowBurst()) burst->SetPosition(point->Position() + Up);
    }
  }
  FlyOver();
}

float PaoYanbaoController::HarmAt(float distance) const {
  // Only whole units count: with 50 and a DamageReduce of 10, a distance of 2.7 leaves 30.
  return row.CAttackValue - static_cast<float>(Truncate(distance)) * row.DamageReduce;
}
