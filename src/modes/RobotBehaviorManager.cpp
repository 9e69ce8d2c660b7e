#include "modes/RobotBehaviorManager.h"

#include "core/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/log.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "modes/robots/RobotActor.h"

Ref<RobotBehaviorManager> RobotBehaviorManager::Add(PlayerControllerManager& fighter) {
  Ref<RobotBehaviorManager> brain;
  if (GameCache::isBehaviorTree) {
    Pending("BehaviorTree");
    brain = fighter.Object().Add<RobotBehaviorManager>();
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
