#include "modes/TowerTest.h"

#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "modes/CenterTowerManager.h"
#include "modes/TowerListManager.h"

static const RegisterComponent<TowerTest> registered;

static int OwnSeat() {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  return own ? own->PlayerInfo->ORoomUserInfo->Loc() : 0;
}

void TowerTest::OnStarted() {
  constexpr Vec2 Corner{10, 160}, Size{300, 50};
  board = AddButton("操作炮塔 --》》》", Corner, Size, [] { TowerListManager::Instance->setIsSit(true); });
  fire = AddButton("操作炮塔中 --》》》 攻击", Corner, Size, [] { TowerListManager::Instance->setIsAttack(true); });
}

void TowerTest::OnFrame() {
  const Ref<CenterTowerManager> cannon = CenterTowerManager::Instance;
  const int own = OwnSeat();
  board->SetActive(cannon && own && !cannon->sitUserLoc);
  fire->SetActive(cannon && own && cannon->sitUserLoc == own);
}
