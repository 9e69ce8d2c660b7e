// Rockets that rain down on a place.
#pragma once

#include "engine/base/maths.h"

struct Skill;

class HuoJianPaoSkill {
 public:
  static void HuoJiangPaorRandom(const Skill& row, const Vec3& target);  // one that nobody fired
};
