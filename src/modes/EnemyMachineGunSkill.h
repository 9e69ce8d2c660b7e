// What monsters, towers and the cannon shoot with: a row of the skills, which says whether it is a gun, a charged shot
// or the monster itself that bursts.
#pragma once

#include <optional>

#include "core/TeamColours.h"
#include "engine/base/maths.h"

class MonsterCtrl;
struct Skill;

class EnemyMachineGunSkill {
 public:
  // The row as monsters use it; null, with a log line, when there is none.
  static const Skill* Of(int skillId);
  struct Shot {
    Vec3 from{0}, to{0};
    std::optional<QxColor> colour;  // none: that of the other side
    int attacker = 0;               // the fighter whose shot it is; 0: the monster itself
  };
  // Seconds until it gets there, about.
  static float MonsterFire(MonsterCtrl& owner, int skillId, const Shot& shot);
};

// A row of the kind GVEGatling. Its shots leave from the robot's middle, and from right before a target in its back.
class GatlingGunRobotSkill {
 public:
  static Vec3 StartOf(const MonsterCtrl& owner, Vec3 target);
};
