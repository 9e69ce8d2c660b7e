// Tower push: robots take the cannon whenever they may.
#include "data/RoomInfo.h"
#include "engine/nav/nav.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/skills/BaseSkill.h"
#include "modes/CenterTowerManager.h"
#include "modes/TowerListManager.h"
#include "modes/robots/RobotActor.h"

int RobotActor::Seat() const { return Info().ORoomUserInfo->Loc(); }

Ref<CenterTowerManager> RobotActor::FreeCannon() const {
  const Ref<CenterTowerManager> cannon = CenterTowerManager::Instance;
  // Odd and even seats are the two teams, so the remainder picks the core whose energy has to
  // suffice.
  return cannon && !cannon->sitUserLoc && TowerListManager::Instance->CoreOf(Seat() % 2).MyHomeEnergyEnough() ? cannon
                                                                                                              : nullptr;
}

bool RobotActor::BoardCannon() const {
  const Ref<CenterTowerManager> cannon = FreeCannon();
  if (!cannon || glm::distance(cannon->Position(), Position()) >= cannon->TriggerDistance) return false;
  // This merely asks. Whether it got the seat shows later in sitUserLoc, which SitsInCannon
  // watches.
  CenterTowerManager::Ask(Seat(), CenterTowerManager::Step::Board);
  return true;
}

// Whoever is around, it does nothing else there.
bool RobotActor::SitsInCannon() {
  const Ref<CenterTowerManager> cannon = CenterTowerManager::Instance;
  // isOnTower lets StartAttack begin once per stay, although this is asked again and again.
  if (!isOnTower && cannon && cannon->sitUserLoc == Seat()) {
    isOnTower = true;
    DisableNavAgent();
    EndSkills();
    towerSeat = Run(StartAttack());
  }
  return isOnTower;
}

Routine RobotActor::StartAttack() {
  using Step = CenterTowerManager::Step;
  // The stay takes 6 s: 2 to settle, 1 between aiming and firing, 3 after the shot.
  co_await Seconds(2);
  TowerListManager::Instance->getTargetTowerForRobot(Seat());
  CenterTowerManager::Ask(Seat(), Step::Aim, CenterTowerManager::Instance->turnToMonsterLoc);
  co_await Seconds(1);
  CenterTowerManager::Ask(Seat(), Step::Fire, CenterTowerManager::Instance->turnToMonsterLoc);
  co_await Seconds(3);
  // From here SitsInCannon no longer holds the robot back. If it still has the seat then, the next
  // call begins another round.
  isOnTower = false;
  EnableNavMeshAgent(true);
}
