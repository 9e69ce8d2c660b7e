/*
 * Gives a fighter its brain and takes it away again. Add puts a BehaviorTree on the fighter's
 * object if the cached flag or the fight style 大逃杀 asks for it, and a RobotActor otherwise. Either
 * one is disabled before its OnInit runs.
 */
#include "fight/fighter/RobotBehaviorManager.h"

#include "core/ExternalBehaviorType.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "modes/robots/BehaviorTree.h"
#include "modes/robots/RobotActor.h"

static Ref<RobotBehaviorManager> ByTree(PlayerControllerManager& fighter) {
  const Ref<BehaviorTree> tree = fighter.Object().Add<BehaviorTree>();
  tree->ChangeExternBehavior(ExternalBehaviorType::BehaviorAIMoveAttack);
  return tree;
}

Ref<RobotBehaviorManager> RobotBehaviorManager::Add(PlayerControllerManager& fighter) {
  const bool byTree = GameCache::isBehaviorTree || GameCache::RoomInfo->MFightStyle() == FightStyle::大逃杀;
  const Ref<RobotBehaviorManager> brain =
      byTree ? ByTree(fighter) : Ref<RobotBehaviorManager>(fighter.Object().Add<RobotActor>());
  brain->SetEnabled(false);
  brain->OnInit();
  return brain;
}

void RobotBehaviorManager::RemoveBehaviorTree() {
  // The removal comes last, because it takes this very component off its object.
  SetEnabled(false);
  Object().Remove(*this);
}
