#include "modes/RobotBehaviorManager.h"

#include "core/GameCache.h"
#include "data/RoomInfo.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "modes/robots/BehaviorTree.h"
#include "modes/robots/RobotActor.h"

Ref<RobotBehaviorManager> RobotBehaviorManager::Add(PlayerControllerManager& fighter) {
  Ref<RobotBehaviorManager> brain;
  const bool isRoyale = GameCache::RoomInfo->MFightStyle() == FightStyle::大逃杀;
  const char* const asset = isRoyale ? "BehaviorDtsStep1" : "BehaviorAIMoveAttack";
  if (GameCache::isBehaviorTree || (isRoyale && GameCache::externalBehavior.contains(asset))) {
    const Ref<BehaviorTree> tree = fighter.Object().Add<BehaviorTree>();
    tree->ChangeExternBehavior(asset);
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
