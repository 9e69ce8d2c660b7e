// Presses and releases a robot's weapon in the rhythm of its kind, and throws a grenade now and then.
#pragma once

#include "engine/base/maths.h"
#include "engine/base/ref.h"

class BehaviorTree;
class PlayerControllerManager;

enum class FsmShootStatus : uint8_t { Start, Shooting, GrenadeShooting, GrenadeEnd, End };

class FsmShoot {
 public:
  void InitShootFsm(BehaviorTree& brain, bool isAttackEnemy);  // else it paints
  void Update(Ref<PlayerControllerManager> enemy);             // each tick
  void OnEnd();

 private:
  void ChangeFsm(FsmShootStatus next);
  bool RollsGrenade();
  FsmShootStatus Shoot(const Ref<PlayerControllerManager>& enemy);
  FsmShootStatus Throw();
  Vec3 GetAimSkillEndPos(const Ref<PlayerControllerManager>& enemy) const;

  Ref<BehaviorTree> brain;
  FsmShootStatus status = FsmShootStatus::Start;
  bool isAttackEnemy = false;
  double timer = 0, lastShot = -1e9;  // when it came into this state, and fired
  float pause = 0, burst = 0;         // before it paints again, and how long
  int grenadeSkillTime = 0;           // the second of the last roll
};
