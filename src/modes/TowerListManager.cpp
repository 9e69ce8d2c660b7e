#include "modes/TowerListManager.h"

#include "core/Debuger.h"
#include "core/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/hud/FightingUI.h"
#include "fight/link/TowerDownProtocol.h"
#include "fight/paint/QXFight.h"
#include "fight/skills/BaseSkill.h"
#include "modes/CenterTowerManager.h"
#include "modes/MonstersManager.h"

static const RegisterComponent<TowerListManager> registered;

namespace {

constexpr float EnergyEachSecond = 1.8f, EnergyForKill = 5;

int SeatOf(int monsterId) {
  const Ref<MonsterCtrl> monster = MonstersManager::Find(monsterId);
  const auto* const tower = dynamic_cast<const Tower*>(monster.Get());
  return tower ? tower->myHomeLoc : -1;
}

}  // namespace

void TowerListManager::OnEnabled() {
  ModeOf::OnEnabled();
  QXFight::towerSeats = SeatOf;
}

void TowerListManager::InitComplete() {
  for (const int side : {0, 1}) {
    for (const Ref<Tower>& tower : TowersOf(side)) tower->Begin();
    CoreOf(side).Begin();
  }
  CenterTowerManager::Instance->Begin();
  FightingUI::Instance->InitTuitaStyle();
  Debuger::Log("推塔模式初始化完成");
}

Ref<Tower> TowerListManager::Next(int side, const Ref<Tower>& from, int step) const {
  std::vector<Ref<Tower>> standing;
  for (const Ref<Tower>& tower : TowersOf(side))
    if (!tower->IsDead()) standing.push_back(tower);
  if (standing.empty()) return CoreOf(side);
  const auto now = std::ranges::find(standing, from);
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

void TowerListManager::EachFrame() {
  GatherEnergy();
  for (const int side : {0, 1}) {
    for (const Ref<Tower>& tower : TowersOf(side)) tower->EachFrame();
    if (std::ranges::all_of(TowersOf(side), &Tower::IsDead)) CoreOf(side).HideHudun();
  }
  CenterTowerManager::Instance->EachFrame();
  FightingUI::Instance->UpdateTuitaStyle();
}

void TowerListManager::GatherEnergy() {
  if (!Decides()) return;
  int now[2] = {};
  for (const auto& [id, fighter] : GameCache::playerDic)
    if (fighter) now[fighter->PlayerInfo->Group % 2] += fighter->PlayerInfo->PKill;
  for (const int side : {0, 1}) {
    const auto fresh = static_cast<float>(std::max(0, now[side] - std::exchange(kills[side], now[side])));
    BaseCore& core = CoreOf(side);
    core.Energy = std::min(BaseCore::Full, core.Energy + EnergyEachSecond * Time::Delta() + EnergyForKill * fresh);
  }
}

// As the server has it
void TowerListManager::UpdateMessage(const TowerDownProtocol& down) {
  for (const int side : {0, 1}) {
    const auto at = static_cast<size_t>(side);
    const std::vector<Ref<Tower>>& towers = TowersOf(side);
    for (size_t i = 0; i < std::min(towers.size(), down.Guards[at].size()); ++i)
      towers[i]->UpdateFreMessage(down.Guards[at][i]);
    CoreOf(side).UpdateFreMessage(down.Homes[at]);
  }
  CenterTowerManager::Instance->Hear(down.Cannon.SitUserLoc);
}

// Who runs the one in it has already done so.
void TowerListManager::ProcessTowerCannonData(const GameObject& answer) {
  using Step = CenterTowerManager::Step;
  CenterTowerManager& cannon = *CenterTowerManager::Instance;
  if (answer.Has("isAttack"))
    Debuger::LogError("isAttack = {} attackToMonsterLoc = {}", answer.GetBool("isAttack"),
                      answer.GetByte("attackToMonsterLoc"));
  for (const char* const told : {"sitUserLoc", "turnToMonsterLoc"})
    if (answer.Has(told)) Debuger::LogError("{} = {}", told, answer.GetByte(told));
  if (answer.Has("upSitUserLoc") && !answer.GetBool("isSit")) cannon.Refuse(answer.GetByte("upSitUserLoc"));
  const int seat = answer.Has("sitUserLoc") ? answer.GetByte("sitUserLoc") : cannon.sitUserLoc;
  const RoomInfo::Seat by = GameCache::RoomInfo->GetRoomUserByLoc(seat, true);
  if (!by || !by->PlayerInfo || by->PlayerInfo->RunsHere()) return;
  if (answer.Has("sitUserLoc")) cannon.Operate(*by->PlayerInfo, Step::Board, 0);
  if (answer.Has("turnToMonsterLoc")) cannon.Operate(*by->PlayerInfo, Step::Aim, answer.GetByte("turnToMonsterLoc"));
  if (answer.GetBool("isAttack")) cannon.Operate(*by->PlayerInfo, Step::Fire, 0);
}

// Cores, towers, the cannon: its place among all, its row, and where it stands in centimetres.
std::vector<int16_t> TowerListManager::getInitDataShortArray() const {
  constexpr int CenterTowerLoc = 255;
  std::vector<int16_t> told;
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

void TowerListManager::Happen(PlayerInfo& by, const Deed& deed) {
  if (deed[0] != UsesCannon || deed.size() < 3) return;
  CenterTowerManager::Instance->Operate(by, static_cast<CenterTowerManager::Step>(deed[1]), deed[2]);
}

// What is left of each side, in percent.
std::optional<IMode::Standing> TowerListManager::Score() const {
  const auto left = [this](int side) {
    constexpr float Core = 2;  // counts as much as two towers
    float sum = Core * CoreOf(side).Left();
    for (const Ref<Tower>& tower : TowersOf(side)) sum += tower->Left();
    return CoreOf(side).IsDead()
               ? 0
               : static_cast<int>(std::ceil(100 * sum / (Core + static_cast<float>(TowersOf(side).size()))));
  };
  return Standing{left(1), left(0)};
}

bool TowerListManager::IsOver() const { return baseCore_1->IsDead() || baseCore_2->IsDead(); }

bool TowerListManager::IsBesieged(const Tower& tower) {
  constexpr float Near = 15;
  return std::ranges::any_of(GameCache::playerDic, [&](const auto& entry) {
    const Ref<PlayerControllerManager>& fighter = entry.second;
    return fighter && fighter->PlayerInfo->Group % 2 != tower.Side() && !fighter->PlayerInfo->Hp->IsDie() &&
           glm::distance(fighter->Position(), tower.Position()) < Near;
  });
}

// Every other one of a side. He clears the way for those who go for the towers, and turns back when the own one is
// besieged.
bool TowerListManager::Guards(const PlayerControllerManager& fighter) {
  return (fighter.PlayerInfo->ORoomUserInfo->Loc() - 1) / 2 % 2;
}

// Round the opponents' next tower, so near that he hits it.
std::optional<Vec3> TowerListManager::Goal(const PlayerControllerManager& fighter) const {
  constexpr float Nearest = 4, Farthest = 7, OfReach = 0.7f;
  const int side = fighter.PlayerInfo->Group % 2;
  if (const Ref<Tower> own = Next(side); Guards(fighter) && IsBesieged(*own))
    return Around(fighter, own->Position(), Farthest);
  const float reach = fighter.attackSkill ? fighter.attackSkill->Data.AttackDistance : Farthest;
  return Around(fighter, Next(1 - side)->Position(), std::clamp(reach * OfReach, Nearest, Farthest));
}

std::optional<Vec3> TowerListManager::Prey(const PlayerControllerManager& fighter) const {
  return Next(1 - fighter.PlayerInfo->Group % 2)->Position() + Up * 1.5f;
}
