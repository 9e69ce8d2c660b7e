/*
 * Lays two buttons on the same spot and shows at most one of them: boarding while the cannon's
 * control type is None, firing while it is Self. Without a center tower or a main player the type
 * counts as Other, which hides both.
 */
#include "modes/TowerTest.h"

#include "data/GameCache.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "modes/CenterTowerManager.h"
#include "modes/TowerListManager.h"

static const RegisterComponent<TowerTest> registered;

void TowerTest::OnStarted() {
  constexpr Vec2 Corner{10, 160}, Size{300, 50};
  board = AddButton("操作炮塔 --》》》", Corner, Size, [] { TowerListManager::Instance->setIsSit(true); });
  fire = AddButton("操作炮塔中 --》》》 攻击", Corner, Size, [] { TowerListManager::Instance->setIsAttack(true); });
}

void TowerTest::OnFrame() {
  using enum CenterTowerControlType;
  const bool isThere = CenterTowerManager::Instance && GameCache::MainPlayer();
  const CenterTowerControlType control = isThere ? TowerListManager::Instance->getCenterTowerControlType() : Other;
  board->SetActive(control == None);
  fire->SetActive(control == Self);
}
