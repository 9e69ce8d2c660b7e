// Drives a robot: thinks for it while this client is in charge of it.
#pragma once

#include "engine/scene/component.h"

class RobotBehaviorManager : public Component {
 public:
  virtual bool HasAIController() const { return false; }
  virtual void OnChangeOwnerOfRobot();  // this client is in charge from now on
  virtual void OnInit();
  virtual void InitAndBegin();
  virtual void DisableBehaviorTree();
  virtual void RobotGameOver();
};
