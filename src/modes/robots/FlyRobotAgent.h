// The brain of a flying robot: it takes its place about the first fighter that it sees, and attacks him from there with
// shots and spells. Only the client that decides about the level thinks for it.
#pragma once

#include "engine/behaviour/tree.h"
#include "engine/scene/component.h"
#include "modes/robots/AICache.h"

class GVEFlyRobotMonsterCtrl;
class PlayerControllerManager;

class FlyRobotAgent : public Component {
 public:
  void OnStarted() override;
  void OnFrame() override;
  FIELDS()

  void FindEnemyNearestArmyTarget();
  bool HasTarget() const { return static_cast<bool>(target); }
  Status MoveEnemyToTargetPos();  // to its place
  void RobotOfIdle();

  void AttackSkillNormal();
  void AttackSkillMagic();
  void AttackSkillAim();
  void AttackSkillRandom();
  void BeginAttackReady();
  Status GetAttackReady();
  Status SkillEBTStatus();

 private:
  Vec3 GetAimSkillEndPos() const;
  int IdOfTarget() const;

  TreeAgent agent{*this};
  TickClock clock;
  double lastTick = 0;
  float tick = 0;  // seconds since the tick before
  const RobotBasicInfo robotBasicInfo;

  Ref<GVEFlyRobotMonsterCtrl> monsC;
  Ref<PlayerControllerManager> target;
  bool casts = false, aims = false, holds = false;
  float currentReadyTime = 0, currentSkillContinuteTime = 0;  // seconds
};
