/*
 * A robot's press takes the timed way of UserSkill here, and its target isn't used.
 */
#include "fight/skills/LongJuanFengSkill.h"

#include "fight/fighter/PlayerControllerManager.h"

static const BaseSkill::Is<LongJuanFengSkill> registered("LongJuanFengSkill");

void LongJuanFengSkill::UserSkillStart(Vec3) { UserSkill(); }

Vec3 LongJuanFengSkill::Aim() const { return pcm->GetLongJuanFengPoint(); }
