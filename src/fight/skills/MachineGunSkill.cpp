#include "fight/skills/MachineGunSkill.h"

static const BaseSkill::Is<MachineGunSkill> registered("MachineGunSkill");

void MachineGunSkill::Shot(const SkillMessage& message) {
  spill.FireWithInkLeakage(*pcm, message, Data, 1.6f, LuodianDistance);
  GunSkill::Shot(message);
}
