// Drives a robot: thinks for it while this client is in charge of it.
#pragma once

#include "engine/scene/component.h"

class PlayerControllerManager;

class RobotBehaviorManager : public Component {
 public:
  virtual bool HasAIController() const { return false; }
  virtual void OnChangeOwnerOfRobot();  // this client is in charge from now on
  virtual void OnInit();
  virtual void InitAndBegin();
  virtual void DisableBehaviorTree();
  virtual void RobotGameOver();
  virtual void PlayerDie() {}
  virtual void ResetOfDie() {}
  virtual void ResetOfRelive() {}
  virtual float HarmAttenuation() const { return 1; }  // of its level's shots

  static Ref<RobotBehaviorManager> Add(PlayerControllerManager& fighter);  // with the brain for this fight
};
