#include "modes/RobotBehaviorManager.h"

#include "core/GameCache.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "modes/robots/BehaviorTree.h"
#include "modes/robots/RobotActor.h"

Ref<RobotBehaviorManager> RobotBehaviorManager::Add(PlayerControllerManager& fighter) {
  Ref<RobotBehaviorManager> brain;
  if (GameCache::isBehaviorTree) {
    const Ref<BehaviorTree> tree = fighter.Object().Add<BehaviorTree>();
    tree->ChangeExternBehavior("BehaviorAIMoveAttack");
    brain = tree;
  } else {
    brain = fighter.Object().Add<RobotActor>();
  }
  brain->SetEnabled(false);
  brain->OnInit();
  return brain;
}

void RobotBehaviorManager::RemoveBehaviorTree() {
  SetEnabled(false);
  Object().Remove(*this);
}
