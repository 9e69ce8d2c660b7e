// What the fight tells a robot's brain. A robot is a fighter like any other; one client thinks for it, and the others
// see it move as that one says.
#pragma once

#include "engine/scene/component.h"

class PlayerControllerManager;

class RobotBehaviorManager : public Component {
 public:
  virtual bool HasAIController() const { return false; }
  virtual void OnInit() {}                // chooses how it thinks, by its weapon
  virtual void InitAndBegin() {}          // the fight runs
  virtual void OnChangeOwnerOfRobot() {}  // this client is in charge from now on
  virtual void PlayerDie() {}
  virtual void ResetOfDie() {}
  virtual void ResetOfRelive() {}
  virtual void StopNavAgent() {}  // it stands still until it decides anew
  virtual void EnableNavMeshAgent(bool) {}
  virtual void DisableBehaviorTree() {}  // another client is in charge
  virtual void RemoveBehaviorTree();
  virtual void RobotGameOver() {}
  virtual std::optional<Vec3> Aim() const { return {}; }  // at whom it looks
  virtual float HarmAttenuation() const { return 1; }     // of its level's shots

  static Ref<RobotBehaviorManager> Add(PlayerControllerManager& fighter);  // with the brain for this fight
};
