#include "fight/skills/MachineGunSkill.h"

static const BaseSkill::Is<MachineGunSkill> registered("MachineGunSkill");

void MachineGunSkill::Shot(const SkillMessage& message) {
  spill.Leave(*pcm, message, Data, std::max(LuodianDistance, Data.AttackDistance * 0.5f));
  GunSkill::Shot(message);
}
