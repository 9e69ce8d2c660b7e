// The brain of robots that follow a tree asset: in battle royale, and everywhere with GameCache::isBehaviorTree. The
// asset's leaves are the tasks of RobotTasks.h; they reach their robot through this.
#pragma once

#include <string>
#include <vector>

#include "modes/robots/AICache.h"
#include "modes/robots/FsmShoot.h"
#include "modes/robots/RobotBody.h"

class TreeRunner;

class BehaviorTree : public RobotBody {
 public:
  // Told by the fight
  void OnCreated() override;
  void OnInit() override;
  void InitAndBegin() override;
  void PlayerDie() override;
  void ResetOfDie() override;
  void ResetOfRelive() override;
  void DisableBehaviorTree() override;
  void RemoveBehaviorTree() override;
  void RobotGameOver() override;
  void OnFrame() override;
  std::optional<Vec3> Aim() const override;
  float HarmAttenuation() const override { return robotAttenPara.harmAtten * 0.01f; }
  FIELDS()

  void ChangeExternBehavior(const std::string& name);
  void StopBehaviorTree();

  // What the tasks use
  PlayerControllerManager& Fighter() const { return *pcm; }
  PlayerInfo& Info() const { return RobotBody::Info(); }
  RobotAttenPara robotAttenPara;  // what its level can do
  std::vector<Ref<PlayerControllerManager>> dicFriends, dicEnemys;
  Vec3 selfFuhuodian{0}, enemyFuhuodian{0};  // where it comes back, and where the last of its opponents does
  Ref<PlayerControllerManager> attacked;     // whom it fights now
  FsmShoot fsmShoot;

  void SetNavAgentSpeed();      // it moves from now on
  void SetNavAgentSpeedOnly();  // each tick: as fast as its fighter is by now
  void StopNavAgent() override;
  using RobotBody::DisableNavAgent;
  void SetNavAgentDestination(std::optional<Vec3> point);    // nothing: as before
  bool isArrived(float sqrDistance) const;                   // so near its destination
  bool CalculatePath(Vec3 from, Vec3 to) const;              // whether it could walk there
  void ChangeMode(SelfMode form);                            // not while it is frozen
  static bool IsFair(const PlayerControllerManager& other);  // alive, and can be hurt

 private:
  void ChangeToDefaultName();  // its object tells its level, and whether this client thinks for it
  std::string defaultName;
  Ref<TreeRunner> runner;
  double lastFrame = 0;
};
