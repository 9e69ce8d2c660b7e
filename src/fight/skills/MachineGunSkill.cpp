/*
 * Starts the spill afresh as the gun goes up, then adds to it with each shot, before the recoil of
 * GunSkill.
 */
#include "fight/skills/MachineGunSkill.h"

#include "fight/fighter/PlayerControllerManager.h"
#include "figures/HairController.h"

static const BaseSkill::Is<MachineGunSkill> registered("MachineGunSkill");

void MachineGunSkill::RaiseGun() {
  spill.Begin();
  if (const Ref<HairController> hair = pcm->mHairController()) hair->SetGunFire(true);
}

void MachineGunSkill::Shot(const SkillMessage& message) {
  spill.FireWithInkLeakage(*pcm, message, Data, 1.6f, LuodianDistance);
  GunSkill::Shot(message);
}
