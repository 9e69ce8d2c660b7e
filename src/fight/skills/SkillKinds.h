// What sets one kind of skill apart: a row for each SkillEnums that a fighter carries. Code asks a column.
#pragma once

#include <memory>

#include "data/Skill.h"
#include "engine/base/ref.h"

class AppendObjectController;
class BaseSkill;
class PlayerControllerManager;
class SceneObject;

struct SkillKind {
  enum Traits : uint8_t {
    Plain = 0,
    SecondRow = 1,  // has a second way to attack
    KeepsCost = 2,  // remembers what it cost at first: buffs change that
    MayFail = 4,    // a fighter without grenade is better than none
    Detached = 8,   // doesn't follow its fighter
  };
  // How bullets fall once their straight flight is over: what is left of their speed after a 30th of a second, and how
  // heavy they are. `shortens`: how much earlier than their range that begins.
  struct Fall {
    float keeps = 0.8f, weight = 1, shortens = 4;
  };
  struct Shot {
    bool drips = false, flashes = false;  // at the muzzle; what does neither shoots nothing
    bool scatters = false;
    bool charges = false;  // and follows its aim meanwhile
    Fall fall;
    Ref<SceneObject> AppendObjectController::* mount = nullptr;  // where it is held; null: only its moves hold it
  };

  SkillEnums kind;
  const char* className;  // null: it only looks like a weapon
  std::shared_ptr<BaseSkill> PlayerControllerManager::* slot;
  uint8_t traits = Plain;
  Shot shot;

  static const SkillKind& Of(const Skill& row) { return Of(row.SkillEnum); }
  static const SkillKind& Of(int skillEnum);  // of one that nobody knows: a weapon without behaviour
};
