// What comes of a hit: who is hurt, who is protected, and what is seen of it.
#pragma once

#include "engine/physics/colliders.h"
#include "fight/paint/BulletInfo.h"

class PlayerControllerManager;

class BaseHarmController : public Component {
 public:
  virtual void Init(const BulletInfo& bullet) {}  // leaves a fighter's weapon
  // One call for each thing that a shot, a stroke or a blast touched. `value`: the damage there.
  static void HitOther(Collider& touched, const BulletInfo& attack, float value, Vec3 point);
  static bool CheckHurtSelf(const Collider& touched, const Ref<PlayerControllerManager>& caster);
};
