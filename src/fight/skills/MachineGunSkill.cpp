#include "fight/skills/MachineGunSkill.h"

#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"

static const BaseSkill::Is<MachineGunSkill> registered("MachineGunSkill");

double MachineGunSkill::Pause() const { return Data.CDTime * pcm->PlayerInfo->property.GetFireSpeed(); }

void MachineGunSkill::Shot(const SkillMessage& message) {
  spill.Leave(*pcm, message, std::max(LuodianDistance, Data.AttackDistance * 0.5f));
  GunSkill::Shot(message);
}
