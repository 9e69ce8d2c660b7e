/*
 * Decides who stands, is down or is out, and which team wins. After Begin, each frame passes the
 * player's wishes to Wish and runs Decide, which tends the fallen and once a second does the
 * slower work. Deadly harm ends in Fall, which chooses between down and LetOut; the last of a team
 * to go gives it its place and leads to LookForWinner. Where a server decides, Follow takes over
 * its states, and follows switches off nursing, poison and airdrops while robots keep acting.
 * TeamPlace and Deeds read the results from places and lives.
 */
#include "modes/royale/DtsReferee.h"

#include "core/MapAction.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/RoomInfo.h"
#include "engine/anim/animator.h"
#include "engine/base/clock.h"
#include "engine/nav/nav.h"
#include "engine/physics/colliders.h"
#include "fight/fighter/FighterLife.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/fighter/RobotBehaviorManager.h"
#include "fight/flow/Fight.h"
#include "fight/model/AppendObjectController.h"
#include "modes/royale/AnQuanDaoModeManager.h"
#include "modes/royale/DTSNarrowSafetyRangeManager.h"
#include "modes/royale/DtsItems.h"
#include "modes/royale/Landings.h"
#include "modes/royale/ServedRoyale.h"
#include "ui/UITool.h"

namespace {

constexpr float LivesDown = 20;  // seconds
constexpr float HelpReach = 2;   // metres
constexpr int NoWeapon = 0;
constexpr float UpWith = 10;          // hit points
constexpr float PoisonTakes = 0.01f;  // of all hit points, each second, for each shrink
constexpr float SeaTakes = 0.25f;
// Below zero, because Fall takes any negative weapon for a hazard and lets nobody lie there
// waiting for help.
constexpr int Poisoned = -4;  // a hazard like water and trains

// The map is asked inside the two functions, so when a referee is made and not when this constant
// is set up. The second one serves fights with a server.
const Referee::ForStyle royale(
    FightStyle::大逃杀,
    [] {
      return MapAction::IsOnSafeIsland() ? AnQuanDaoModeManager::MakeReferee()
                                         : std::unique_ptr<Referee>(new DtsReferee);
    },
    [](const std::string& server) {
      return MapAction::IsOnSafeIsland() ? AnQuanDaoModeManager::MakeReferee(server)
                                         : std::unique_ptr<Referee>(new ServedRoyale(server));
    });

const RoomInfo::Seats& Everybody() { return GameCache::RoomInfo->FightRoomUserList; }

bool Stands(const RoomUserInfo& seat) { return seat.HpDieState == DieState::未死亡; }

// A set, so a team counts once however many of it stand. A team whose members are all down or out
// isn't in it.
std::set<int> StandingTeams() {
  std::set<int> teams;
  for (const RoomInfo::Seat& seat : Everybody())
    if (Stands(*seat)) teams.insert(seat->teamNumber);
  return teams;
}

// The attacker is kept because LetOut needs a killer later, should nobody help in time.
void GoDown(PlayerControllerManager& fighter, int attacker) {
  fighter.PlayerInfo->SetAttackID(attacker);
  fighter.DoDTSHurt();
}

void GetUp(PlayerControllerManager& fighter) {
  fighter.life->GetUp(UpWith);
  if (fighter.PlayerInfo->IsMain()) GameDelegateMgr::CallDTSRelive();
}

// Somebody carried his plate home: he is back, beside who did.
void Return(PlayerControllerManager& fighter) {
  GameCache::RoomInfo->SetAlivePlayerCount(GameCache::RoomInfo->AlivePlayerCount() + 1);
  fighter.WaitViceCharactrerRelive();
  fighter.rpcPlayerManager->DTSwudi();
  if (fighter.PlayerInfo->IsMain()) GameDelegateMgr::CallDTSRelive();
}

}  // namespace

// Mates who are down don't count, as they can't help. He himself is left out, so the answer is the
// same before and after his own state changes.
bool DtsReferee::HasStandingMate(const RoomUserInfo& seat) {
  return std::ranges::any_of(Everybody(), [&](const RoomInfo::Seat& other) {
    return other.get() != &seat && other->teamNumber == seat.teamNumber && Stands(*other);
  });
}

// From now on robots look for each other.
bool DtsReferee::AreFewLeft() {
  constexpr auto Fighters = 3, Teams = 2;
  return std::ranges::count_if(Everybody(), [](const RoomInfo::Seat& seat) { return Stands(*seat); }) <= Fighters ||
         std::ssize(StandingTeams()) <= Teams;
}

// With a server the rule book sits inside the ServedRoyale, so callers get it either way. Null
// when there is no fight or it has another referee.
Ref<DtsReferee> DtsReferee::Now() {
  const Ref<Fight> fight = Fight::Now();
  Referee* const referee = fight ? fight->referee.get() : nullptr;
  if (auto* const served = dynamic_cast<ServedRoyale*>(referee)) return served->book;
  return dynamic_cast<DtsReferee*>(referee);
}

Routine DtsReferee::Join() {
  GameCache::RoomInfo->IsRejoinFight = false;  // it begins here and now
  Begin();
  co_await LocalReferee::Join();
}

void DtsReferee::Begin() {
  GameCache::RoomInfo->SetAlivePlayerCount(static_cast<int>(Everybody().size()));
  Landings::Choose();
  Equip();
}

void DtsReferee::EachFrame() {
  LocalReferee::EachFrame();
  for (const DTSItem& wish : DtsItems::Wishes()) Wish(*GameCache::RoomInfo->GetSelfInfo(), wish);
  Decide();
}

void DtsReferee::Decide() {
  // Each frame and not each second, since Nurse adds up the time of single frames.
  if (!follows)
    for (const RoomInfo::Seat& seat : Everybody())
      if (seat->HpDieState == DieState::倒地) Nurse(*seat);
  sinceSecond += Time::Delta();
  if (sinceSecond < 1) return;
  // Takes one off instead of starting from 0, so the rest isn't lost: 1.02 leaves 0.02. After a
  // long frame the missed rounds follow one in each frame.
  sinceSecond -= 1;
  if (!follows) {
    Poison();
    // Before the robots' turn, so they can take what has landed in the same second.
    LandAirdrops();
  }
  LetRobotsHelp();
  LetRobotsTake();
  LetRobotsHeal();
  LetRobotsThrow();
  LetRobotsBoard();
  LetRobotsTravel();
}

// Hits

void DtsReferee::Hit(PlayerControllerManager& by, PlayerControllerManager& victim, const Blow& blow) {
  constexpr float HandLasts = 1.5f;  // seconds
  // An empty-handed hit on a mate is a helping hand. It lasts 1.5 seconds because robots repeat it
  // only once a second; a shorter time would break off their help between two rounds. Strike then
  // ignores the hit, as both are of one group.
  if (blow.skill == NoWeapon && by.PlayerInfo->Group == victim.PlayerInfo->Group)
    lives[victim.PlayerInfo->UserId].hand = HandLasts;
  Strike(by, victim, HarmOf(by, blow), blow.skill);
}

void DtsReferee::Strike(PlayerControllerManager& by, PlayerControllerManager& victim, float harm, int skill) {
  const int attacker = by.PlayerInfo->UserId;
  PlayerInfo& hurt = *victim.PlayerInfo;
  if (by.PlayerInfo->Group == hurt.Group) return;
  // Whoever is already down has no hit points to lose: the next hit by an enemy puts him out
  // through Fall.
  if (!Stands(*hurt.ORoomUserInfo)) return Fall(victim, attacker, skill);
  harm -= Absorb(hurt, harm);
  lives[hurt.UserId].hitAt = Fight::Now()->ServerMSGClockTime;
  // Counts only what he still had: harm of 30 against 12 hit points left adds 12.
  lives[attacker].damage += std::min(harm, hurt.Hp->Cur());
  if (hurt.Hp->Cur() <= harm) return Fall(victim, attacker, skill);
  hurt.SetAttackID(attacker);
  hurt.Hp->SetCur(hurt.Hp->Cur() - harm);
}

// Harm comes through here too, as a negative change. Those who are down or out are left as they
// are.
void DtsReferee::Heal(PlayerControllerManager& fighter, float change) {
  if (Stands(*fighter.PlayerInfo->ORoomUserInfo)) LocalReferee::Heal(fighter, change);
}

// Outside of the zone. Whoever is down there is lost.
void DtsReferee::Poison() {
  // Before the first shrink it already counts as one. With 200 hit points and three shrinks, each
  // second takes 0.01 * 3 * 200 = 6.
  const int shrinks = std::max(1, DTSNarrowSafetyRangeManager::Now().NarrowSafetyRangeNum);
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

bool DtsReferee::ThrowAshore(PlayerControllerManager& fighter, int hazard) {
  constexpr double Dazed = 0.8;
  constexpr float Inland = 22, Near = 40;  // metres
  const HpUtil& hp = *fighter.PlayerInfo->Hp;
  const Vec3 place = fighter.Position() * Vec3(1, 0, 1);
  // Goes 22 metres towards the origin and looks for walkable ground within 40 of there. From (300,
  // 0, 400) that is around (286.8, 0, 382.4).
  const std::optional<Vec3> shore = Nav::Sample(place - Normalise(place) * Inland, Near);
  // Who is down, or has no more than the quarter that Fall takes for this, isn't saved: with 200
  // hit points, 50 are too few.
  if (hazard != static_cast<int>(SpeSkillId::落水) || !shore || !Stands(*fighter.PlayerInfo->ORoomUserInfo) ||
      hp.Cur() <= SeaTakes * hp.Max)
    return false;
  fighter.mCharactrerController->Teleport(*shore + Up * 0.2f);
  After(fighter, Dazed, [&fighter] { fighter.PlayerInfo->SetCanDoAnything(); });
  return true;
}

// Who has nobody to help him, or fell where nobody could, is out at once.
void DtsReferee::Fall(PlayerControllerManager& fighter, int killer, int weapon) {
  RoomUserInfo& seat = *fighter.PlayerInfo->ORoomUserInfo;
  // Once the fight is won nobody falls any more, so the places stay as they are.
  if (isWon || seat.HpDieState == DieState::死亡) return;
  if (ThrowAshore(fighter, weapon)) return Heal(fighter, -SeaTakes * fighter.PlayerInfo->Hp->Max);
  seat.IsHasLiveFriend = HasStandingMate(seat);
  // A negative weapon is a hazard. Being hit while down, having no standing mate or having used up
  // all rescues also leads straight out.
  if (!Stands(seat) || weapon < 0 || !seat.IsHasLiveFriend || seat.rescueCount >= seat.MaxRescue)
    return LetOut(fighter, killer);
  // Each fall begins with the full time; what he lay before doesn't count.
  lives[seat.gid].down = lives[seat.gid].helped = lives[seat.gid].hand = 0;
  GoDown(fighter, killer);
}

// Time stands still for who is being helped.
void DtsReferee::Nurse(RoomUserInfo& seat) {
  Life& life = lives[seat.gid];
  // While a hand is on him only helped grows and down waits. When the hand is gone helped returns
  // to 0, so broken-off help starts over, while down goes on from where it stopped.
  if ((life.hand -= Time::Delta()) <= 0) {
    life.helped = 0;
    if ((life.down += Time::Delta()) > LivesDown) LetOut(*seat.pcm, seat.PlayerInfo->AttackID());
  } else if ((life.helped += Time::Delta()) >= HelpTakes) {
    GetUp(*seat.pcm);
  }
}

// To who decides it is a hit without a weapon.
void DtsReferee::Help(PlayerControllerManager& by, PlayerControllerManager& mate) {
  // Sent to the referee of the fight, which with a server isn't this object but the one that holds
  // it.
  constexpr int NoShot = 255;  // they count to 254
  Fight::Now()->referee->Hit(by, mate, {.harm = 0, .point = mate.Position(), .skill = NoWeapon, .message = NoShot});
}

// They press as soon as they are there.
void DtsReferee::LetRobotsHelp() {
  // Measured with height, unlike Apart, so a robot on the floor above doesn't help through the
  // ceiling.
  for (const RoomInfo::Seat& mate : Everybody())
    for (const RoomInfo::Seat& robot : Everybody())
      if (mate->HpDieState == DieState::倒地 && robot->isRobot && robot->pcm && robot->PlayerInfo->RunsHere() &&
          robot->teamNumber == mate->teamNumber && Stands(*robot) &&
          glm::distance(mate->pcm->Position(), robot->pcm->Position()) < HelpReach)
        Help(*robot->pcm, *mate->pcm);
}

void DtsReferee::LetOut(PlayerControllerManager& fighter, int killer) {
  const RoomUserInfo& seat = *fighter.PlayerInfo->ORoomUserInfo;
  Life& life = lives[seat.gid];
  life.seconds = Fight::Now()->ServerMSGClockTime;
  // Counted before DoDTSDie, so he is among them: the first to go out of ten gets place 10.
  life.place = static_cast<int>(std::ranges::count_if(
      Everybody(), [&](const RoomInfo::Seat& other) { return other->HpDieState != DieState::死亡; }));
  fighter.DoDTSDie(killer);
  Pack(seat);
  // While a mate stands the team plays on and has no place yet.
  if (HasStandingMate(seat)) return;
  // With the last one who stands his mates are lost as well.
  for (const RoomInfo::Seat& mate : Everybody())
    if (mate->teamNumber == seat.teamNumber && mate->HpDieState == DieState::倒地)
      return LetOut(*mate->pcm, mate->PlayerInfo->AttackID());
  // With four other teams standing, this one is fifth.
  places[seat.teamNumber] = static_cast<int>(StandingTeams().size()) + 1;
  LookForWinner();
}

void DtsReferee::LetIn(PlayerControllerManager& fighter) {
  // Place 0 means still in the fight; Deeds then counts his seconds on.
  lives[fighter.PlayerInfo->UserId].place = 0;
  Return(fighter);
  UITool::ChangeEquipDTS(fighter.PlayerInfo->ORoomUserInfo.Get());  // his weapon may have come before him
}

// No winner is named here. LetOut finds him when the last of the other teams is gone. The state is
// asked anew for each seat, since letting one out may take his mates along.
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
  // Places are written first, so whoever hears of the win can read them. With nobody left
  // standing, team 0 is reported.
  won(teams.empty() ? 0 : *teams.begin());
}

// As the server has it

void DtsReferee::Follow(RoomUserInfo& seat, DieState state, float hp, int killer) {
  // Works from what changed since the last report. Unlike LetOut it packs no box and lets no mates
  // out; here those come as reports of their own.
  if (isWon) return;
  PlayerControllerManager& fighter = *seat.pcm;
  HpUtil& known = *fighter.PlayerInfo->Hp;
  Life& life = lives[seat.gid];
  const DieState before = seat.HpDieState;
  if (state == DieState::死亡) {
    if (before == DieState::死亡) return;
    life.seconds = Fight::Now()->ServerMSGClockTime;
    life.place = static_cast<int>(std::ranges::count_if(
        Everybody(), [](const RoomInfo::Seat& other) { return other->HpDieState != DieState::死亡; }));
    fighter.DoDTSDie(killer);
    if (HasStandingMate(seat)) return;
    places[seat.teamNumber] = static_cast<int>(StandingTeams().size()) + 1;
    return LookForWinner();
  }
  // Whoever was out comes back through LetIn, whatever state is reported for him now.
  if (before == DieState::死亡) return LetIn(fighter);
  if (state != before) {
    return state == DieState::倒地 ? GoDown(fighter, killer) : GetUp(fighter);
  }
  if (state == DieState::倒地) return;
  if (hp < known.Cur()) life.hitAt = Fight::Now()->ServerMSGClockTime;
  // Differences up to one percent are passed over: with 200 hit points, 2 or less changes nothing.
  if (std::abs(hp - known.Cur()) > known.Max / 100) known.SetCur(std::min(hp, known.Max));
}

// The settlement

int DtsReferee::TeamPlace() const {
  // A team without a place yet gets the number of teams that stand: with three left, 3, the worst
  // it can still reach while it stands.
  const RoomInfo::Seat own = GameCache::RoomInfo->GetSelfInfo();
  const auto place = places.find(own ? own->teamNumber : 0);
  return place == places.end() ? static_cast<int>(StandingTeams().size()) : place->second;
}

std::string DtsReferee::Deeds() const {
  std::string text;
  for (const RoomInfo::Seat& seat : GameCache::RoomInfo->MyDtsTeamGroup) {
    const auto found = lives.find(seat->gid);
    const Life life = found == lives.end() ? Life() : found->second;
    // For who is out the time stopped when he left; for the others it is the present. Their place
    // 0 is written as 1.
    const float seconds = life.place ? life.seconds : Fight::Now()->ServerMSGClockTime;
    text += Format("{},{},{},{},{};", seat->gid, seat->PlayerInfo ? seat->PlayerInfo->PKill : 0, Truncate(life.damage),
                   Truncate(seconds), std::max(1, life.place));
  }
  return text;
}
