/*
 * Leads the tower fight from frame to frame and tells the robots where to go. InitComplete sets up
 * towers, cores, cannon and HUD; OnUpdate then gathers energy, lets the towers act and drops a
 * core's shield once its towers are down. Where Decides() holds, energy is counted here and deeds
 * go straight to the cannon; otherwise both come with the server's messages. The fight is over as
 * soon as one core is dead. Goal and Prey steer robots by the same Next tower that the cannon aims
 * by.
 */
#include "modes/TowerModeManager.h"

#include "core/Debuger.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/net/game_object.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/hud/FightingUI.h"
#include "fight/skills/BaseSkill.h"
#include "modes/CenterTowerManager.h"
#include "modes/TowerListManager.h"
#include "ui/Msg.h"

// Waiting alone fills a core in about 56 seconds (100 / 1.8); a kill is worth a little under 3
// seconds of that.
constexpr float EnergyEachSecond = 1.8f, EnergyForKill = 5;

void TowerModeManager::OnCreated() { list = Get<TowerListManager>(); }

void TowerModeManager::InitComplete() {
  for (const int side : {0, 1}) {
    for (const Ref<Tower>& tower : list->TowersOf(side)) tower->Begin();
    list->CoreOf(side).Begin();
  }
  CenterTowerManager::Instance->Begin();
  FightingUI::Instance->InitTuitaStyle();
  Debuger::Log("推塔模式初始化完成");
}

void TowerModeManager::OnUpdate() {
  GatherEnergy();
  for (const int side : {0, 1}) {
    for (const Ref<Tower>& tower : list->TowersOf(side)) tower->EachFrame();
    // Also true for a side without any towers, whose core then has no shield from the first frame
    // on. HideHudun does nothing when repeated.
    if (std::ranges::all_of(list->TowersOf(side), &Tower::IsDead)) list->CoreOf(side).HideHudun();
  }
  CenterTowerManager::Instance->EachFrame();
  FightingUI::Instance->UpdateTuitaStyle();
}

void TowerModeManager::GatherEnergy() {
  // Elsewhere the energy comes with UpdateMessage, and counting here as well would disturb it.
  if (!Decides()) return;
  int now[2] = {};
  for (const auto& [id, fighter] : GameCache::playerDic)
    if (fighter) now[fighter->PlayerInfo->Group % 2] += fighter->PlayerInfo->PKill;
  for (const int side : {0, 1}) {
    // Only the growth since the last frame counts: from 4 kills to 6 is 2, worth 10. When a
    // fighter leaves, the sum can fall, say from 7 to 4; that gives 0 instead of taking energy
    // away, and 4 is where counting goes on.
    const auto fresh = static_cast<float>(std::max(0, now[side] - std::exchange(kills[side], now[side])));
    BaseCore& core = list->CoreOf(side);
    core.Energy = std::min(BaseCore::Full, core.Energy + EnergyEachSecond * Time::Delta() + EnergyForKill * fresh);
  }
}

void TowerModeManager::ReceiveMseeagePerFrame(const TowerDownProtocol& down) { list->UpdateMessage(down); }

std::vector<int16_t> TowerModeManager::getInitDataShortArray() const { return list->getInitDataShortArray(); }

void TowerModeManager::ProcessTowerCannonData(const GameObject& answer) {
  CenterTowerManager& cannon = *CenterTowerManager::Instance;
  if (answer.Has("isAttack"))
    Debuger::LogError("isAttack = {} attackToMonsterLoc = {}", answer.GetBool("isAttack"),
                      answer.GetByte("attackToMonsterLoc"));
  for (const char* const told : {"sitUserLoc", "turnToMonsterLoc"})
    if (answer.Has(told)) Debuger::LogError("{} = {}", told, answer.GetByte(told));
  // The failure is shown only to the one who asked for the seat, and only if the answer holds both
  // keys.
  if (answer.Has("upSitUserLoc") && answer.Has("isSit") && !answer.GetBool("isSit") &&
      answer.GetByte("upSitUserLoc") == GameCache::MainPlayer()->PlayerInfo->ORoomUserInfo->Loc())
    Msg::ShowMsgErr("乘坐失败！");
  // An answer may hold any of these keys, so each is tested by itself. The shot is handled first,
  // with the seat and aim as they were before this answer.
  if (answer.Has("isAttack"))
    cannon.UpdateMessageAttack(answer.GetBool("isAttack"), answer.GetByte("attackToMonsterLoc"));
  if (answer.Has("sitUserLoc")) cannon.UpdateMessageSitLoc(answer.GetByte("sitUserLoc"));
  if (answer.Has("turnToMonsterLoc")) cannon.UpdateMessageTurnToMonsterLoc(answer.GetByte("turnToMonsterLoc"));
}

// Where there is a server, it happens when that one has said so.
void TowerModeManager::Happen(PlayerInfo& by, const Deed& deed) {
  // A deed for the cannon holds its kind, the step and the place aimed at; shorter ones are
  // dropped.
  if (deed[0] != UsesCannon || deed.size() < 3 || !Decides()) return;
  CenterTowerManager::Instance->Operate(by.ORoomUserInfo->Loc(), static_cast<CenterTowerManager::Step>(deed[1]),
                                        deed[2]);
}

// What is left of each side, in percent.
std::optional<IMode::Standing> TowerModeManager::Score() const {
  const auto left = [this](int side) {
    constexpr float Core = 2;  // counts as much as two towers
    float sum = Core * list->CoreOf(side).Left();
    for (const Ref<Tower>& tower : list->TowersOf(side)) sum += tower->Left();
    // A core at half and four towers at 1, 1, 0 and 0 give 1 + 2 = 3 of 6, so 50. Rounding up
    // keeps a side that is barely alive above 0, while a dead core makes it 0 whatever its towers
    // have left.
    return list->CoreOf(side).IsDead()
               ? 0
               : static_cast<int>(std::ceil(100 * sum / (Core + static_cast<float>(list->TowersOf(side).size()))));
  };
  return Standing{left(1), left(0)};
}

bool TowerModeManager::IsOver() const { return list->baseCore_1->IsDead() || list->baseCore_2->IsDead(); }

bool TowerModeManager::IsBesieged(const Tower& tower) {
  constexpr float Near = 15;
  return std::ranges::any_of(GameCache::playerDic, [&](const auto& entry) {
    const Ref<PlayerControllerManager>& fighter = entry.second;
    return fighter && fighter->PlayerInfo->Group % 2 != tower.Side() && !fighter->PlayerInfo->Hp->IsDie() &&
           glm::distance(fighter->Position(), tower.Position()) < Near;
  });
}

// Every other one of a side. He clears the way for those who go for the towers, and turns back when the own one is
// besieged.
bool TowerModeManager::Guards(const PlayerControllerManager& fighter) {
  // Seats alternate between the sides, so they are taken in pairs: 1 and 2 give 0, 3 and 4 give 1,
  // 5 and 6 give 0 again.
  return (fighter.PlayerInfo->ORoomUserInfo->Loc() - 1) / 2 % 2;
}

// Round the opponents' next tower, so near that he hits it.
std::optional<Vec3> TowerModeManager::Goal(const PlayerControllerManager& fighter) const {
  constexpr float Nearest = 4, Farthest = 7, OfReach = 0.7f;
  const int side = fighter.PlayerInfo->Group % 2;
  // This is the own side's first tower standing, or its core when none is left, so guards come
  // back for the core too.
  if (const Ref<Tower> own = list->Next(side); Guards(fighter) && IsBesieged(*own))
    return Around(fighter, own->Position(), Farthest);
  const float reach = fighter.attackSkill ? fighter.attackSkill->Data.AttackDistance : Farthest;
  // He stays inside his reach with some to spare, but between 4 and 7 from it: a reach of 8 gives
  // 5.6, one of 3 is raised to 4, one of 20 is cut to 7. Without a weapon skill, 7 gives 4.9.
  return Around(fighter, list->Next(1 - side)->Position(), std::clamp(reach * OfReach, Nearest, Farthest));
}

std::optional<Vec3> TowerModeManager::Prey(const PlayerControllerManager& fighter) const {
  // Raised above the tower's position so that he doesn't aim at its foot.
  return list->Next(1 - fighter.PlayerInfo->Group % 2)->Position() + Up * 1.5f;
}
