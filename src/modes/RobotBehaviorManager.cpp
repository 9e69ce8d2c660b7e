/*
 * Picks the brain of a robot and puts it on the fighter's object as a component. Add makes the
 * first choice, a behaviour tree or the RobotActor, and Suit may later exchange it for the
 * beginners' tree. Either way a newly added brain is switched off before OnInit and stays so until
 * somebody enables it.
 */
#include "modes/RobotBehaviorManager.h"

#include "core/GameCache.h"
#include "data/RoomInfo.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/ModeObject.h"
#include "modes/robots/BehaviorTree.h"
#include "modes/robots/RobotActor.h"

static Ref<RobotBehaviorManager> ByTree(PlayerControllerManager& fighter, const char* asset) {
  const Ref<BehaviorTree> tree = fighter.Object().Add<BehaviorTree>();
  tree->ChangeExternBehavior(asset);
  return tree;
}

Ref<RobotBehaviorManager> RobotBehaviorManager::Add(PlayerControllerManager& fighter) {
  const bool isRoyale = GameCache::RoomInfo->MFightStyle() == FightStyle::大逃杀;
  const char* const asset = isRoyale ? "BehaviorDtsStep1" : "BehaviorAIMoveAttack";
  // A battle royale gets its tree only if that asset is there; otherwise it falls back to the
  // RobotActor, unless trees are switched on for all.
  const bool byTree = GameCache::isBehaviorTree || (isRoyale && GameCache::externalBehavior.contains(asset));
  const Ref<RobotBehaviorManager> brain =
      byTree ? ByTree(fighter, asset) : Ref<RobotBehaviorManager>(fighter.Object().Add<RobotActor>());
  brain->SetEnabled(false);
  brain->OnInit();
  return brain;
}

// Beginners know how to paint and shoot, but not what else a fight may be about.
void RobotBehaviorManager::Suit(PlayerControllerManager& fighter) {
  constexpr int Beginner = 1;
  constexpr const char* Asset = "BehaviorBeginner";
  Ref<RobotBehaviorManager>& brain = fighter.robotBehaviorManager;
  if (!brain) return;
  if (fighter.PlayerInfo->robotLevel == Beginner && !ModeObject::Instance && !GameCache::isBehaviorTree &&
      GameCache::externalBehavior.contains(Asset)) {
    brain->RemoveBehaviorTree();
    // The fighter's own reference and RobotDic must change together, or one would keep the brain
    // that was just removed.
    brain = GameCache::RobotDic[fighter.PlayerInfo->UserId] = ByTree(fighter, Asset);
    brain->SetEnabled(false);
  }
  brain->OnInit();
}

void RobotBehaviorManager::RemoveBehaviorTree() {
  SetEnabled(false);
  // The component removes itself here, so the caller has to replace its reference.
  Object().Remove(*this);
}
