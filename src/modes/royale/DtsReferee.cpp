#include "modes/royale/DtsReferee.h"

#include <set>

#include "core/GameCache.h"
#include "core/GameDelegateMgr.h"
#include "data/RoomInfo.h"
#include "engine/anim/animator.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/Fight.h"
#include "fight/model/AppendObjectController.h"
#include "modes/RobotBehaviorManager.h"
#include "modes/royale/DTSNarrowSafetyRangeManager.h"
#include "modes/royale/DtsItems.h"

namespace {

constexpr float LivesDown = 20, HelpTakes = 5;       // seconds
constexpr float HelpReach = 2.5f;                    // metres
constexpr float UpWith = 0.1f, PoisonTakes = 0.01f;  // of all hit points; the second each second, for each shrink
constexpr int Poisoned = -4;                         // a hazard like water and trains

const Referee::ForStyle royale(FightStyle::大逃杀, [] { return std::unique_ptr<Referee>(new DtsReferee); });

const RoomInfo::Seats& Everybody() { return GameCache::RoomInfo->FightRoomUserList; }

bool Stands(const RoomUserInfo& seat) { return seat.HpDieState == DieState::未死亡; }

bool HasStandingMate(const RoomUserInfo& seat) {
  return std::ranges::any_of(Everybody(), [&](const RoomInfo::Seat& other) {
    return other.get() != &seat && other->teamNumber == seat.teamNumber && Stands(*other);
  });
}

std::set<int> StandingTeams() {
  std::set<int> teams;
  for (const RoomInfo::Seat& seat : Everybody())
    if (Stands(*seat)) teams.insert(seat->teamNumber);
  return teams;
}

// The captains of robots jump to boxes, and not to each other.
void ChooseLandings() {
  constexpr float Apart = 45;  // metres
  std::vector<DTSMapItemData> boxes = DtsItems::Boxes(GameCache::RoomInfo->DtsItemPlan);
  for (size_t i = boxes.size(); i > 1; --i)
    std::swap(boxes[i - 1], boxes[static_cast<size_t>(Random::Range(0, static_cast<int>(i)))]);
  std::vector<Vec3> taken;
  for (const RoomInfo::Seat& captain : GameCache::RoomInfo->DtsCaptainUsers)
    if (captain->isSignPoint) taken.push_back(captain->SceneFlyPoint);
  for (const RoomInfo::Seat& captain : GameCache::RoomInfo->DtsCaptainUsers) {
    if (captain->isSignPoint) continue;
    for (const DTSMapItemData& box : boxes) {
      const Vec3 place(box.MapPosition.x, 0, box.MapPosition.z);
      const bool isFree = std::ranges::none_of(taken, [&](Vec3 other) { return glm::distance(other, place) < Apart; });
      if (!isFree && &box != &boxes.back()) continue;
      captain->SceneFlyPoint = place;
      captain->isSignPoint = true;
      taken.push_back(place);
      break;
    }
  }
}

void GetUp(PlayerControllerManager& fighter) {
  PlayerInfo& info = *fighter.PlayerInfo;
  info.ORoomUserInfo->HpDieState = DieState::未死亡;
  info.Hp->SetCur(info.Hp->Max * UpWith);
  fighter.appendObjectController->cuttleFishAnimator->Set("IsHurt", false);
  if (info.Form() == SelfMode::墨鱼) fighter.AddChangeModeMsgToCache();
  if (info.IsMain()) GameDelegateMgr::CallDTSRelive();
}

}  // namespace

Ref<DtsReferee> DtsReferee::Now() {
  const Ref<Fight> fight = Fight::Now();
  return fight ? dynamic_cast<DtsReferee*>(fight->referee.get()) : nullptr;
}

Routine DtsReferee::Join() {
  GameCache::RoomInfo->SetAlivePlayerCount(static_cast<int>(Everybody().size()));
  ChooseLandings();
  Equip();
  co_await LocalReferee::Join();
}

void DtsReferee::EachFrame() {
  LocalReferee::EachFrame();
  for (const RoomInfo::Seat& seat : Everybody())
    if (seat->HpDieState == DieState::倒地) Nurse(*seat);
  Grant();
  sinceSecond += Time::Delta();
  if (sinceSecond < 1) return;
  sinceSecond -= 1;
  Poison();
  LetRobotsTake();
}

// Hits

void DtsReferee::Hit(PlayerControllerManager& by, PlayerControllerManager& victim, const Blow& blow) {
  const PlayerInfo &attacker = *by.PlayerInfo, &hurt = *victim.PlayerInfo;
  if (attacker.Group == hurt.Group) return;
  if (!Stands(*hurt.ORoomUserInfo)) return Fall(victim, attacker.UserId, blow.skill);
  Blow rest = blow;
  rest.harm -= Absorb(hurt, blow.harm);
  lives[attacker.UserId].damage += std::min(HarmOf(by, rest), hurt.Hp->Cur());
  LocalReferee::Hit(by, victim, rest);
}

void DtsReferee::Heal(PlayerControllerManager& fighter, float change) {
  if (Stands(*fighter.PlayerInfo->ORoomUserInfo)) LocalReferee::Heal(fighter, change);
}

// Outside of the zone. Whoever is down there is lost.
void DtsReferee::Poison() {
  const int shrinks = std::max(1, DTSNarrowSafetyRangeManager::Now().shrinks);
  for (const RoomInfo::Seat& seat : Everybody()) {
    if (!seat->pcm || seat->HpDieState == DieState::死亡) continue;
    PlayerInfo& info = *seat->PlayerInfo;
    const bool inside = seat->pcm->isDuQuan();
    info.SetInDuQuan(inside);
    if (!inside) continue;
    const float harm = PoisonTakes * static_cast<float>(shrinks) * info.Hp->Max;
    if (info.Hp->Cur() > harm)
      Heal(*seat->pcm, -harm);
    else
      Fall(*seat->pcm, info.AttackID(), Poisoned);
  }
}

// Down, up and out

// Who has nobody to help him, or fell where nobody could, is out at once.
void DtsReferee::Fall(PlayerControllerManager& fighter, int killer, int weapon) {
  RoomUserInfo& seat = *fighter.PlayerInfo->ORoomUserInfo;
  if (seat.HpDieState == DieState::死亡) return;
  seat.IsHasLiveFriend = HasStandingMate(seat);
  if (!Stands(seat) || weapon < 0 || !seat.IsHasLiveFriend || seat.rescueCount >= seat.MaxRescue)
    return LetOut(fighter, killer);
  lives[seat.gid].down = lives[seat.gid].helped = 0;
  fighter.PlayerInfo->SetAttackID(killer);
  fighter.DoDTSHurt();
  fighter.PlayerInfo->Hp->SetCur(0);
  if (fighter.robotBehaviorManager) fighter.robotBehaviorManager->StopNavAgent();
}

// Time stands still for who is being helped.
void DtsReferee::Nurse(RoomUserInfo& seat) {
  Life& life = lives[seat.gid];
  const bool isHelped = std::ranges::any_of(Everybody(), [&](const RoomInfo::Seat& mate) {
    return mate->teamNumber == seat.teamNumber && Stands(*mate) && mate->pcm &&
           glm::distance(mate->pcm->Position(), seat.pcm->Position()) < HelpReach;
  });
  if (!isHelped) {
    life.helped = 0;
    if ((life.down += Time::Delta()) > LivesDown) LetOut(*seat.pcm, seat.PlayerInfo->AttackID());
  } else if ((life.helped += Time::Delta()) >= HelpTakes) {
    GetUp(*seat.pcm);
  }
}

float DtsReferee::HelpOf(const RoomUserInfo& downed) const {
  const auto life = lives.find(downed.gid);
  return life == lives.end() ? 0 : life->second.helped / HelpTakes;
}

void DtsReferee::LetOut(PlayerControllerManager& fighter, int killer) {
  const RoomUserInfo& seat = *fighter.PlayerInfo->ORoomUserInfo;
  Life& life = lives[seat.gid];
  life.seconds = Fight::Now()->passed;
  life.place = static_cast<int>(std::ranges::count_if(
      Everybody(), [&](const RoomInfo::Seat& other) { return other->HpDieState != DieState::死亡; }));
  fighter.DoDTSDie(killer);
  Pack(seat);
  if (HasStandingMate(seat)) return;
  // With the last one who stands his mates are lost as well.
  for (const RoomInfo::Seat& mate : Everybody())
    if (mate->teamNumber == seat.teamNumber && mate->HpDieState == DieState::倒地)
      return LetOut(*mate->pcm, mate->PlayerInfo->AttackID());
  places[seat.teamNumber] = static_cast<int>(StandingTeams().size()) + 1;
  LookForWinner();
}

void DtsReferee::Escape(int team) {
  for (const RoomInfo::Seat& seat : Everybody())
    if (seat->teamNumber != team && seat->pcm && seat->HpDieState != DieState::死亡)
      LetOut(*seat->pcm, seat->PlayerInfo->AttackID());
}

void DtsReferee::LookForWinner() {
  const std::set<int> teams = StandingTeams();
  if (isWon || teams.size() > 1) return;
  isWon = true;
  for (const int winner : teams) places[winner] = 1;
  won(teams.empty() ? 0 : *teams.begin());
}

// The settlement

int DtsReferee::TeamPlace() const {
  const RoomInfo::Seat own = GameCache::RoomInfo->GetSelfInfo();
  const auto place = places.find(own ? own->teamNumber : 0);
  return place == places.end() ? static_cast<int>(StandingTeams().size()) : place->second;
}

std::string DtsReferee::Deeds() const {
  std::string text;
  for (const RoomInfo::Seat& seat : GameCache::RoomInfo->MyDtsTeamGroup) {
    const auto found = lives.find(seat->gid);
    const Life life = found == lives.end() ? Life() : found->second;
    const float seconds = life.place ? life.seconds : Fight::Now()->passed;
    text += Format("{},{},{},{},{};", seat->gid, seat->PlayerInfo ? seat->PlayerInfo->PKill : 0, Truncate(life.damage),
                   Truncate(seconds), std::max(1, life.place));
  }
  return text;
}
