#include "modes/CenterTowerManager.h"

#include "engine/base/log.h"

bool CenterTowerManager::MayBoard(int) const {
  Pending("CenterTowerManager::MayBoard");
  return false;
}
void CenterTowerManager::Board(int) { Pending("CenterTowerManager::Board"); }
void CenterTowerManager::Aim(int) { Pending("CenterTowerManager::Aim"); }
void CenterTowerManager::Fire(int) { Pending("CenterTowerManager::Fire"); }
