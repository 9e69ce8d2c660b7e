// Finds skills, and whom they are meant for.
#pragma once

#include <memory>

#include "engine/base/maths.h"

class BaseSkill;
struct Skill;

class SkillServers {
 public:
  static const Skill* GetSkillByID(int skillID);                 // null when there is none
  static std::shared_ptr<BaseSkill> GetSkillLogic(int skillID);  // what it does, yet without a fighter; or null
  // Where the nearest living opponent of a fighter is, a person or a monster; without one, the middle of the map.
  static Vec3 GetSkillPos(int userID);
};
