// Tower push: robots take the cannon whenever they may.
#include "data/RoomInfo.h"
#include "engine/nav/nav.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/skills/BaseSkill.h"
#include "modes/CenterTowerManager.h"
#include "modes/robots/RobotActor.h"

int RobotActor::Seat() const { return Info().ORoomUserInfo->Loc(); }

Ref<CenterTowerManager> RobotActor::FreeCannon() const {
  const Ref<CenterTowerManager> cannon = CenterTowerManager::Instance;
  return cannon && !cannon->sitUserLoc && cannon->isEnergyEnough(Seat()) ? cannon : nullptr;
}

bool RobotActor::BoardCannon() const {
  const Ref<CenterTowerManager> cannon = FreeCannon();
  if (!cannon || glm::distance(cannon->Position(), Position()) >= cannon->TriggerDistance) return false;
  CenterTowerManager::setIsSit(Seat());
  return true;
}

// Whoever is around, it does nothing else there.
bool RobotActor::SitsInCannon() {
  const Ref<CenterTowerManager> cannon = CenterTowerManager::Instance;
  if (!isOnTower && cannon && cannon->sitUserLoc == Seat()) {
    isOnTower = true;
    DisableNavAgent();
    EndSkills();
    towerSeat = Run(StartAttack());
  }
  return isOnTower;
}

Routine RobotActor::StartAttack() {
  co_await Seconds(2);
  CenterTowerManager::getTargetTowerForMain(Seat());
  co_await Seconds(1);
  CenterTowerManager::setIsAttack(Seat());
  co_await Seconds(3);
  isOnTower = false;
  EnableNavMeshAgent(true);
}
