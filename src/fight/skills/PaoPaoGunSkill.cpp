#include "fight/skills/PaoPaoGunSkill.h"

#include "fight/fighter/PlayerControllerManager.h"

static const BaseSkill::Is<PaoPaoGunSkill> registered("PaoPaoGunSkill");

void PaoPaoGunSkill::PlayerDie(int attacker) {
  isWaitToPerson.Stop();
  GunSkill::PlayerDie(attacker);
}

void PaoPaoGunSkill::Fire(std::optional<Vec3> target) {
  constexpr double ComesOut = 0.1;
  if (!isWaitToPerson.Done()) return;
  if (IsCanDoSkill() && IsEnoughInk(false) && ChangeToPerson())
    isWaitToPerson = After(bound, ComesOut, [this, target] { GunSkill::Fire(target); });
  else
    GunSkill::Fire(target);
}

std::shared_ptr<SkillMessage>& PaoPaoGunSkill::Sent() const { return pcm->TempData.PaoPaoSkillMSG; }
