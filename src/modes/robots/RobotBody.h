// What every brain does with its fighter: walks it over the map's mesh, changes its form, refills its meters.
#pragma once

#include "fight/fighter/RobotBehaviorManager.h"

class NavAgent;
class PlayerInfo;
enum class SelfMode : int32_t;

class RobotBody : public RobotBehaviorManager {
 public:
  bool HasAIController() const override { return true; }
  void OnCreated() override;
  void OnChangeOwnerOfRobot() override;
  void PlayerDie() override;
  void StopNavAgent() override;
  void EnableNavMeshAgent(bool isEnable) override;
  void RobotGameOver() override;
  // One of the map's route points that bring it on and lie about as near as the nearest: so a side comes by all routes.
  std::optional<Vec3> GetNearestPointFromList(Vec3 goal) const;

 protected:
  PlayerInfo& Info() const;
  bool IsMine() const;  // this client thinks for it
  bool MayAct() const;
  void TakeAgent();        // its feet from now on
  void DisableNavAgent();  // it stands, and may be moved by something else
  void SetNavAgentSpeed();
  void ChangeTo(SelfMode form);
  bool HeldAsFish() const;  // by a buff
  void RefillMeters(float deltaTime);
  void EndSkills();

  Ref<PlayerControllerManager> pcm;
  Ref<NavAgent> navAgent;
  bool isGameOver = false;

 private:
  std::vector<Vec3> route;
};
