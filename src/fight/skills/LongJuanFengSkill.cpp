#include "fight/skills/LongJuanFengSkill.h"

#include "fight/fighter/PlayerControllerManager.h"

static const BaseSkill::Is<LongJuanFengSkill> registered("LongJuanFengSkill");

Vec3 LongJuanFengSkill::Aim() const { return pcm->GetLongJuanFengPoint(); }
std::shared_ptr<SkillMessage>& LongJuanFengSkill::Sent() const { return pcm->TempData.LongJuanFengMSG; }
