// The brain of a robot in every fight but the battle royale. A behaviour tree for its kind of weapon decides, 30 times
// a second (RobotTrees.cpp); its leaves are the operations below.
#pragma once

#include <optional>
#include <vector>

#include "data/Item.h"
#include "engine/behaviour/tree.h"
#include "fight/fighter/FightEnums.h"
#include "modes/robots/RobotBody.h"

class CenterTowerManager;
struct Skill;

enum class RobotCurrentStatue : uint8_t {
  None = 0,
  DynamicChange = 1,  // moves and fights
  InkStatic = 2,      // hides in ink to refill
  Escape = 3,         // withdraws
};
enum class RobotSkillStatue : uint8_t { None = 0, Continue = 2, Over = 3 };
enum class SkillAim : uint8_t { None = 0, Random = 1, Aim = 2 };
enum class RobotSkill : uint8_t { None = 0, Weapon = 1, Active = 2, Grenade = 3 };

class RobotActor : public RobotBody {
 public:
  // Told by the fight
  void OnInit() override;
  void InitAndBegin() override;
  void ResetOfDie() override;
  void ResetOfRelive() override;
  void DisableBehaviorTree() override;
  std::optional<Vec3> Aim() const override;
  void OnFrame() override;

  RobotCurrentStatue curRobotStatue = RobotCurrentStatue::None;

  // Opponents
  void FindNearestArmyTarget();
  bool HasTarget() const { return static_cast<bool>(target()); }
  bool Sees() const;       // the target: nothing is between them
  bool IsInRange() const;  // and sees it
  bool GetIsSameWithLast();
  float GetDistanceToTarget() const;
  float getAttackRange() const;

  // Ways
  std::optional<Vec3> randomPos;  // where it wants to go next
  Vec3 GetRadomMovePos() const;
  Vec3 GetHomePos() const;
  Status MoveToTargetPos();  // after the target
  Status MoveToPos();        // to `randomPos`, once the way before it is over
  Status rotateToAngle();

  // Attacks: first what with and how, then one use that takes many ticks
  void AttackSkillOne();
  void AttackSkillTwo();
  void AttackSkillThree();
  void AttackSkillAim();
  void AttackSkillRandom();
  Status SkillEBTStatus();
  void AttackBrushSkill();
  void AttackBrushSkillEnd();
  bool GetEnergyFull();  // the ultimate is ready, and has been for some seconds
  bool GetIsActiveSkillTime() const;
  void GetXuliDazhaoTarget();  // whom a sniper's ultimate is for, wherever he is
  void SetEasyPre(float factor);

  // Ink and hit points
  bool IsDynamicChange() const;
  bool IsInkStatic() const { return curRobotStatue == RobotCurrentStatue::InkStatic; }
  bool IsHasEnoughInkToAttack() const;
  float getCurrentHpPre() const;
  Status AttackOnceToInkIn();
  Status InkIn();
  Status WaitForBloodFull() const;

 private:
  bool IsBrush() const;
  void LoadTree();

  void ReFindTarget();
  Vec3 GetTargetMovePos() const;
  void ChooseSide();
  std::optional<Vec3> Walkable(Vec3 way) const;
  void ReSetPath();
  void ReturnToMesh();
  bool Go(Vec3 point);
  void SwimOn();
  bool HasArrived() const;
  bool IsStalled(int ticks);
  void CrossLink();
  void BeginJump();
  void JumpWithLow();
  void Face(Vec3 point, float degrees);

  int Seat() const;
  Ref<CenterTowerManager> FreeCannon() const;
  bool BoardCannon() const;
  bool SitsInCannon();
  Routine StartAttack();

  void BeginSkill();
  float GetSkillContinuteTime(int skillEnum) const;
  Vec3 GetAimSkillEndPos(float attDis) const;
  std::optional<Vec3> Prey() const;  // what the fight is about, when it is in range
  void FlingAt(Vec3 prey);

  TreeAgent agent{*this};
  TickClock clock;
  double lastTick = 0;
  float tick = 0;  // seconds since the tick before

  std::string behaviorTree;
  TbItemSubType2 RobotArmsWeaponType = TbItemSubType2::None;
  float attackRange = 0, alertDistance = 0, easyPre = 1;

  std::vector<Ref<PlayerControllerManager>> possibleTargets;
  int targetIndex = -1, lastTargetIndex = -1;  // of these; -1: nobody
  Ref<PlayerControllerManager> target() const;
  float reFindTargetCDTime = 0;

  Vec3 startPoint{0}, finalPos{0};  // home, and where the first opponent began
  bool goesHome = false;            // else to the opponents
  Vec3 targetDirction{0};           // to there
  Vec3 currentRecievePos{0};        // on the way there
  float navAgentCDTime = 0;         // since the last plan
  float randomTime = 2;             // until a new way may begin
  float moveCurrentTotalTime = 0, rotateCurrentTotalTime = 0;
  Vec3 lastPos{0};
  int currentPosStop = 0;  // ticks without progress

  bool isJumping = false;
  Vec3 linkStart{0}, linkEnd{0};
  float jumpTime = 0, willJumpTime = 0;

  bool isOnTower = false;  // sits in the cannon
  Running towerSeat;

  RobotSkillStatue robotSkillStatue = RobotSkillStatue::None;
  RobotSkill currentSkillType = RobotSkill::None;
  SkillAim skillCurrentAim = SkillAim::None;
  float currentSkillContinuteTime = 0, currentSkillEndContinuteTime = 0, overWaitToNoneTime = 0;  // seconds
  float currentActiveTime = 0, currentRandomTime = 0;  // seconds that the ultimate has waited, and will
  float currentInkTime = 0;
};
