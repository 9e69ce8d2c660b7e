/*
 * Fires at once, except that a fighter who must first become a person gets his shot a tenth of a
 * second later.
 */
#include "fight/skills/PaoPaoGunSkill.h"

#include "engine/base/clock.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/model/AnimatorController.h"

static const BaseSkill::Is<PaoPaoGunSkill> registered("PaoPaoGunSkill");

void PaoPaoGunSkill::Cut() {
  isWaitToPerson.Stop();
  GunSkill::Cut();
}

void PaoPaoGunSkill::Fire(std::optional<Vec3> target) {
  constexpr double ComesOut = 0.1;
  // While a shot waits, further calls do nothing, so a held button can't queue a second.
  if (!isWaitToPerson.Done()) return;
  if (target && Time::Now() - pcm->AnimatorController->LastFireTime < Pause()) return;  // robots would press on
  if (IsCanDoSkill() && IsEnoughInk(false) && ChangeToPerson())
    isWaitToPerson = After(bound, ComesOut, [this, target] { GunSkill::Fire(target); });
  else
    GunSkill::Fire(target);
}
