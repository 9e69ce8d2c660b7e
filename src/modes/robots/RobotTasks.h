// The leaves of the robots' tree assets: actions are called BtA..., conditions BtC... Those that share a target or a
// place name a Variable, which the asset binds. Another kind of fight adds its own:
//
//   class BtCSafe : public RobotCondition {
//     bool Holds() override { return IsSafe(mBtree->Position()); }
//     FIELDS()
//   };
//   static const RegisterTask<BtCSafe> registered;
//
// Distances are metres, times seconds.
#pragma once

#include "engine/behaviour/tasks.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "modes/robots/BehaviorTree.h"

using Opponent = Ref<PlayerControllerManager>;

class RobotAction : public TreeTask {
 public:
  void OnAwake() override { mBtree = Object().Get<BehaviorTree>(); }

 protected:
  Ref<BehaviorTree> mBtree;
};

class RobotCondition : public TreeCondition {
 public:
  void OnAwake() override { mBtree = Object().Get<BehaviorTree>(); }
  Status OnUpdate() override { return Holds() ? Status::Success : Status::Failure; }

 protected:
  virtual bool Holds() = 0;
  Ref<BehaviorTree> mBtree;
};

// Walks until the tree ends it, and halts for a moment before it jumps. Who hardly gets on for two seconds looks for
// another way; who is stuck is set on ground about there.
class BtABase : public RobotAction {
 public:
  void OnStart() override;
  Status OnUpdate() override;
  void OnEnd() override;

 protected:
  virtual void Step() = 0;  // each tick: where to

 private:
  void BaseOnUpdate();
  void OffMechLinkOffCondition();  // the moment before a jump
  void PathCollection();           // whether it gets on
  void CollectNavMech();           // on ground about there
  void FindPath();                 // another way
  double pathCollectionTimer = 0, stopTimer = 0;
  std::vector<Vec3> pathCollectionList;  // where it was lately
  bool isOnOffMeshLink = false;
};
