/*
 * Knows the towers and cores of both sides by place and stands between them, the cannon and the
 * server. What the player does with the cannon becomes a request through CenterTowerManager::Ask,
 * and only his aim is also turned here at once. UpdateMessage hands the server's state down to
 * each tower and core, and getInitDataShortArray tells it what stands where. Sides are the
 * remainder of a place or seat by 2, with 1 for the left, and a place or seat of 0 means none.
 */
#include "modes/TowerListManager.h"

#include "core/Debuger.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/link/TowerDownProtocol.h"
#include "fight/monsters/MonstersManager.h"
#include "fight/paint/QXFight.h"
#include "modes/CenterTowerManager.h"
#include "modes/TowerModeManager.h"
#include "modes/TowerTest.h"
#include "ui/Msg.h"

using Step = CenterTowerManager::Step;

static const RegisterComponent<TowerListManager> registered;

int TowerListManager::getLocByID(int attackerID) {
  const Ref<MonsterCtrl> monster = MonstersManager::Find(attackerID);
  // Gives null both for an unknown number and for a monster that is no tower, and both end as 0.
  const auto* const tower = dynamic_cast<const Tower*>(monster.Get());
  return tower ? tower->myHomeLoc : 0;
}

void TowerListManager::OnCreated() {
  // It captures nothing, so it doesn't depend on this object staying alive. The paint gets -1 for
  // no tower, where getLocByID says 0.
  QXFight::towerSeats = [](int monster) {
    const int seat = getLocByID(monster);
    return seat ? seat : -1;
  };
  Object().Add<TowerModeManager>();
  if (Debuger::EnableLog) Object().Add<TowerTest>();
}

Ref<Tower> TowerListManager::Next(int side, const Ref<Tower>& from, int step) const {
  std::vector<Ref<Tower>> standing;
  for (const Ref<Tower>& tower : TowersOf(side))
    if (!tower->IsDead()) standing.push_back(tower);
  if (standing.empty()) return CoreOf(side);
  const auto now = std::ranges::find(standing, from);
  // If `from` is null or has fallen it isn't among those standing, and the first one is taken
  // without the step. With four standing, a step of 1 from index 3 gives 4, and 4 % 4 leads back
  // to 0.
  const int next = now == standing.end() ? 0 : std::max(0, static_cast<int>(now - standing.begin()) + step);
  return standing[static_cast<size_t>(next) % standing.size()];
}

Ref<Tower> TowerListManager::getMonsterCtrlByLoc(int homeLoc) const {
  for (const int side : {0, 1}) {
    if (CoreOf(side).myHomeLoc == homeLoc) return CoreOf(side);
    for (const Ref<Tower>& tower : TowersOf(side))
      if (tower->myHomeLoc == homeLoc) return tower;
  }
  return nullptr;
}

static int OwnSeat() {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  return own ? own->PlayerInfo->ORoomUserInfo->Loc() : 0;
}

CenterTowerControlType TowerListManager::getCenterTowerControlType() const {
  const int seat = CenterTowerManager::Instance->sitUserLoc;
  // The empty cannon is tested first: without an own player OwnSeat() is 0 too, and would pass for
  // Self.
  return seat == 0           ? CenterTowerControlType::None
         : seat == OwnSeat() ? CenterTowerControlType::Self
                             : CenterTowerControlType::Other;
}

bool TowerListManager::isEnergyEnough() const { return OwnSeat() && CoreOf(OwnSeat() % 2).MyHomeEnergyEnough(); }

void TowerListManager::setIsSit(bool sits) const {
  // Only sitting down is asked for here; false does nothing.
  if (!sits) return;
  if (!isEnergyEnough()) return Msg::ShowMsgErr("能量未满！");
  CenterTowerManager::Ask(OwnSeat(), Step::Board);
}

Vec3 TowerListManager::getTargetTowerForMain(float way, bool isSendMsg) const {
  CenterTowerManager& cannon = *CenterTowerManager::Instance;
  // 1 minus the own side is the other side. When no tower is aimed at yet, the lookup gives null
  // and Next starts with the first that stands.
  const Ref<Tower> target = Next(1 - OwnSeat() % 2, getMonsterCtrlByLoc(cannon.turnToMonsterLoc), way < 0 ? -1 : 1);
  // The cannon turns here without waiting for an answer. With isSendMsg false nobody else is told.
  cannon.UpdateMessageTurnToMonsterLoc(target->myHomeLoc);
  if (isSendMsg) CenterTowerManager::Ask(OwnSeat(), Step::Aim, target->myHomeLoc);
  return target->Position();
}

void TowerListManager::setIsAttack(bool fires) const {
  if (fires) CenterTowerManager::Ask(OwnSeat(), Step::Fire, CenterTowerManager::Instance->turnToMonsterLoc);
}

Vec3 TowerListManager::getTargetTowerForRobot(int seat) const {
  const Ref<Tower> target = Next(1 - seat % 2);
  CenterTowerManager::Instance->UpdateMessageTurnToMonsterLoc(target->myHomeLoc);
  return target->Position();
}

void TowerListManager::UpdateMessage(const TowerDownProtocol& down) const {
  for (const int side : {0, 1}) {
    const auto at = static_cast<size_t>(side);
    const std::vector<Ref<Tower>>& towers = TowersOf(side);
    // Guards are matched by index, not by place, so both lists have to be in the same order; the
    // shorter one sets the end.
    for (size_t i = 0; i < std::min(towers.size(), down.Guards[at].size()); ++i)
      towers[i]->UpdateFreMessage(down.Guards[at][i]);
    CoreOf(side).UpdateFreMessage(down.Homes[at]);
  }
  CenterTowerManager::Instance->Hear(down.Cannon.SitUserLoc);
}

// Cores, towers, the cannon: its place among all, its row, and where it stands in centimetres.
std::vector<int16_t> TowerListManager::getInitDataShortArray() const {
  constexpr int CenterTowerLoc = 255;
  std::vector<int16_t> told;
  // Five numbers for each thing. With four towers a side that makes 2 cores, 8 towers and the
  // cannon: 11 things, 55 numbers. Places and row numbers have to fit into 16 bits.
  const auto tell = [&told](int loc, const MonsterCtrl& thing) {
    const Centimetres place = thing.Position();
    told.insert(told.end(), {static_cast<int16_t>(loc), static_cast<int16_t>(thing.MonsterDataID), place.PosX,
                             place.PosY, place.PosZ});
  };
  for (const Ref<BaseCore>& core : {baseCore_1, baseCore_2}) tell(core->myHomeLoc, *core);
  for (const auto& towers : {monsterListTeam_1, monsterListTeam_2})
    for (const Ref<Tower>& tower : towers) tell(tower->myHomeLoc, *tower);
  tell(CenterTowerLoc, *CenterTowerManager::Instance);
  return told;
}

void TowerListManager::BulletFlyOver(Tower& target) const {
  constexpr float ShareOfTower = 0.5f, ShareOfCore = 0.5f;  // that it takes
  // Comparing addresses tells a core from a tower. At a share of 0.5, two shots take as much as a
  // whole one has.
  target.Strike(&target == &CoreOf(target.Side()) ? ShareOfCore : ShareOfTower);
}
