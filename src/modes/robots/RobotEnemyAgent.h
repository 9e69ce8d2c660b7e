// The brain of an enemy with a fighter's body. It looks for somebody, runs after him until its weapon reaches, turns to
// him and shoots; alone it runs about. Only the client that decides about the level thinks for it.
#pragma once

#include <optional>

#include "engine/behaviour/tree.h"
#include "engine/scene/component.h"
#include "modes/robots/RobotActor.h"

class RobotEnemyCtrl;

class RobotEnemyAgent : public Component {
 public:
  void OnInit(RobotEnemyCtrl& monster, PlayerControllerManager& body);
  void OnFrame() override;
  FIELDS()

  // Seconds that one use of a skill lasts; 0: it has no end of its own.
  float GetEnemySkillContinuteTime(const Skill& row) const;

  void SetEnemyEasyPre(float mPre);  // 0.5 sees half as far, and takes twice as long for each use of a skill

  // Opponents
  void FindEnemyNearestArmyTarget();
  bool HasTarget() const { return static_cast<bool>(target); }
  float GetEnemyDistanceToTarget() const;  // on the ground
  bool IsInRange() const { return getEnemyAttackRange() >= GetEnemyDistanceToTarget(); }
  float getEnemyAttackRange() const;

  // Ways
  std::optional<Vec3> randomPos;  // where the next step of its tree leads
  Vec3 GetEnemyTargetMovePos() const;
  Vec3 GetEnemyRadomMovePos() const;
  Status MoveEnemyToTargetPos();
  Status MoveEnemyToPos();
  Status rotateEnemyToAngle();

  // Attacks
  void AttackEnemySkillOne();
  void AttackEnemySkillTwo();
  void AttackEnemySkillAim();
  void AttackEnemySkillRandom();
  Status SkillEnemyEBTStatus();

 private:
  bool withinSight(Vec3 place) const;
  std::optional<Vec3> GetAimSkillEndPos() const;
  void Go(Vec3 point);
  void Stop();
  void Walk(float speed);
  bool IsStalled(float least, int ticks);
  void CrossLink();
  void BeginJump();
  float GetJumpTime() const;  // seconds
  void JumpWithLow();

  TreeAgent agent{*this};
  TickClock clock;
  double lastTick = 0;
  float tick = 0;  // seconds since the tick before

  Ref<RobotEnemyCtrl> monsC;
  Ref<PlayerControllerManager> pcm, target;
  Ref<NavAgent> navAgent;
  float attackRange = 0, alertDistance = 20;  // metres
  float easyPre = 1;
  float fieldOfViewAngle = 160;  // degrees to either side

  Vec3 currentRecievePos{0}, lastPos{0};
  int currentPosStop = 0;  // ticks without progress
  float moveCurrentTotalTime = 0, rotateCurrentTotalTime = 0;

  bool isJumping = false;
  Vec3 linkStart{0}, vJumpMoveDir{0};  // the second in metres a second
  float jumpTime = 0, willJumpTime = 0;

  RobotSkillStatue robotSkillStatue = RobotSkillStatue::None;
  RobotSkill currentSkillType = RobotSkill::None;
  SkillAim skillCurrentAim = SkillAim::None;
  float currentSkillContinuteTime = 0, currentSkillEndContinuteTime = 0;  // seconds
};
