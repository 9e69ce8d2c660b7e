// What comes of a hit: who is hurt, who is protected, and what is seen of it.
#pragma once

#include "engine/physics/colliders.h"
#include "fight/paint/BulletInfo.h"

class PlayerControllerManager;

class BaseHarmController : public Component {
 public:
  virtual void InitWithWeaponInfo(const BulletInfo& bullet) {}  // leaves a fighter's weapon
  // One call for each thing that a shot, a stroke or a blast touched. `value`: the damage there.
  static void HitOther(Collider& touched, const BulletInfo& attack, float value, Vec3 point);
  // Every living opponent and monster that `harmAt` reaches, when this client runs the attacker.
  static void HurtAll(PlayerControllerManager& attacker, int skill, int messageIndex,
                      const std::function<float(Vec3 place)>& harmAt);
  static bool CheckHurtSelf(const Collider& touched, const Ref<PlayerControllerManager>& caster);
};
