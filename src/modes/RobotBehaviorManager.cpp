#include "modes/RobotBehaviorManager.h"

#include "engine/base/log.h"

void RobotBehaviorManager::OnChangeOwnerOfRobot() { Pending("RobotBehaviorManager::OnChangeOwnerOfRobot"); }
void RobotBehaviorManager::OnInit() { Pending("RobotBehaviorManager::OnInit"); }
void RobotBehaviorManager::InitAndBegin() { Pending("RobotBehaviorManager::InitAndBegin"); }
void RobotBehaviorManager::DisableBehaviorTree() { Pending("RobotBehaviorManager::DisableBehaviorTree"); }
void RobotBehaviorManager::RobotGameOver() { Pending("RobotBehaviorManager::RobotGameOver"); }
Ref<RobotBehaviorManager> RobotBehaviorManager::Add(PlayerControllerManager&) {
  Pending("RobotBehaviorManager::Add");
  return nullptr;
}
