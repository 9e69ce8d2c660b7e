// Kinds of skill that tell more than where they aim. Clients and the fight server agree on them here.
#pragma once

#include "data/Skill.h"
#include "fight/fighter/FightEnums.h"

constexpr bool TellsStroke(int skill, SkillState action) {
  return skill == static_cast<int>(SkillEnums::ShakeInk) && action == SkillState::持续;
}
constexpr bool TellsCharge(int skill, SkillState action) {
  return (skill == static_cast<int>(SkillEnums::XunLi) || skill == static_cast<int>(SkillEnums::Zliudanpao)) &&
         (action == SkillState::开始 || action == SkillState::释放);
}
