// Numbers of the robots that follow tree assets. The server's settings replace some of them. Distances in units, times
// in seconds, thresholds as shares of the full meter.
#pragma once

#include <vector>

// What a robot of one level can do.
struct RobotAttenPara {
  int robotLevel = 0;
  float harmAtten = 100;            // percent of its weapon's harm
  float attackOffsetAngele = 0;     // degrees that it shoots wide
  float attackDistanceAtten = 100;  // percent
  bool isCanMoveAttack = false;
  float inkChargeTime = 0;
};

class AICache {
 public:
  // Walking
  static inline float patrolSpeed = 5, patrolAngularSpeed = 1000, patrolArriveDistance = 0.1f, patrolRadius = 35;
  static inline float pursuitSpeed = 5, pursuitAngularSpeed = 1000, pursuitRefreshTime = 0.5f;
  static inline int moveSector = 60;  // degrees that a step may turn to either side
  static inline float distanceOnce = 15;

  // Opponents
  static inline float perceptionDistance = 45, perceiveDistatnce = 25, scopeOfAlert = 100, scopeOfAlertCalTime = 0.3f;
  static inline float absoluteAttackDistance = 5;  // so near it attacks whoever it is
  static inline float attackPlayerHpThreshold = 0.2f, actProbability = 0.2f;
  static inline float freeShootIntervalTimer = 15;
  static inline int randomShootTimeInPatrol = 2;  // bursts

  // Ink and hit points
  static inline float diveInkThreshold = 0.2f, addInkNum = 0.01f, chargeInkEnoughThreshold = 1, normalInk = 0.99f;
  static inline float findInkDistatnce = 10, searchInkThreshold = 0.5f;
  static inline float evadeHpThreshold = 0.2f, lowHpThreshold = 0.3f, normalHp = 0.8f, fleeDistatnce = 12;

  static inline std::vector<RobotAttenPara> robotsAttenParaList;
  static RobotAttenPara LevelOf(int robotLevel);  // the usual one where there is none

  static void InitAiCache();  // each time the settings came
  static float GetPerceptionDistance();
  static float GetShootIntervalTimer();
  static float GetSimulateButtonOnTimer();

 private:
  static void SetRobotAttenPara();
};

// Of the flying robots of levels.
struct RobotBasicInfo {
  float BaseMovementSpeed = 3, BasicTurnSpeed = 100, BasicFlightSpeed = 5, BasicClimbingSpeed = 4;
  float BaseHitRate = 80, BasicCommonHitRate = 80, BasicStrokesHitRate = 90, BasicSubWeaponHitRate = 80;
  float AttackMovementSpeed = 2, AttackTurnSpeed = 80, AttackFlightSpeed = 4, AttackClimbSpeed = 3;
  float LowBloodHitRate = 0.9f, HightBloodHitRate = 80;
  float FieldOfViewAngle = 360, AlertDistance = 30, NormalAttackDistance = 5;
  float NormalAttackBeforeTime = 0.8f, MagicAttackBeforeTime = 1.2f;
};
