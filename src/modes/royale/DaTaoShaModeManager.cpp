/*
 * Ties a battle royale together from the jump to the settlement. Creation hangs the zone, loot,
 * shells, airdrops and more on the same object. During the fight Goal and TakeNear steer robots,
 * and boarding a mech travels as a deed that Board sends and Happen carries out. A win runs
 * Celebrate, which ends in Settle, and the settlement is shown by the callback set in OnStarted.
 * LandingDirector stands apart and only plays the beginning.
 */
#include "modes/royale/DaTaoShaModeManager.h"

#include "core/Debuger.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/base/json.h"
#include "engine/base/random.h"
#include "engine/render/renderers.h"
#include "fight/fighter/JiJiaControl.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/ScenesManager.h"
#include "modes/royale/DTSMapItemManager.h"
#include "modes/royale/DTSNarrowSafetyRangeManager.h"
#include "modes/royale/DtsAirdropManager.h"
#include "modes/royale/DtsBombardmentManager.h"
#include "modes/royale/DtsItems.h"
#include "modes/royale/DtsReferee.h"
#include "modes/royale/JueSaiQuanManager.h"
#include "modes/royale/Landings.h"
#include "modes/royale/ServedRoyale.h"
#include "modes/royale/ui/DTSFightResult2.h"
#include "modes/royale/ui/DTSMapUI.h"
#include "net/ServerAPI.h"
#include "ui/EffectRecoveryManager.h"

static const RegisterComponent<DaTaoShaModeManager> registered;
static const RegisterComponent<LandingDirector> director;

void DaTaoShaModeManager::OnCreated() {
  Instance = this;
  // The zone first: shells and airdrops take their times and places from its plan, and do nothing
  // in frames where it isn't there.
  Object().Add<DTSNarrowSafetyRangeManager>();
  Object().Add<DTSMapItemManager>();
  Object().Add<DtsBombardmentManager>();
  Object().Add<DtsAirdropManager>();
  Object().Add<JueSaiQuanManager>();
}

void DaTaoShaModeManager::OnStarted() {
  GameDelegateMgr::RegDTSSettlementCallBack(*this, DTSFightResult2::Show);
  if (const Ref<DtsReferee> referee = DtsReferee::Now())
    referee->won.Add(*this, [this](int team) { Run(Celebrate(team)); });
}

// The nearest one who stands and isn't of the same team.
static std::optional<Vec3> NearestOpponent(const PlayerControllerManager& fighter) {
  std::optional<Vec3> nearest;
  const Vec3 here = fighter.Position();
  for (const RoomInfo::Seat& other : GameCache::RoomInfo->FightRoomUserList) {
    // The same team covers the fighter himself too, and a seat without pcm has no position to
    // compare.
    if (other->teamNumber == fighter.PlayerInfo->ORoomUserInfo->teamNumber || !other->pcm) continue;
    if (other->HpDieState != DieState::未死亡) continue;
    const Vec3 there = other->pcm->Position();
    if (!nearest || glm::distance(there, here) < glm::distance(*nearest, here)) nearest = there;
  }
  return nearest;
}

// Whom a team stays with: somebody who plays himself, else the first who stands.
static Ref<PlayerControllerManager> LeaderOf(const RoomUserInfo& member) {
  Ref<PlayerControllerManager> leader;
  for (const RoomInfo::Seat& mate : GameCache::RoomInfo->FightRoomUserList) {
    if (mate->teamNumber != member.teamNumber || !mate->pcm || mate->HpDieState != DieState::未死亡) continue;
    // A human ends the search at once, a robot is only kept in reserve. Robots of a team walk the
    // same list, so they agree on whom to follow.
    if (!mate->isRobot) return mate->pcm;
    if (!leader) leader = mate->pcm;
  }
  return leader;
}

static std::optional<Vec3> MateToHelp(const PlayerControllerManager& fighter) {
  constexpr float Within = 60;  // metres
  for (const RoomInfo::Seat& mate : GameCache::RoomInfo->FightRoomUserList)
    if (mate->teamNumber == fighter.PlayerInfo->ORoomUserInfo->teamNumber && mate->HpDieState == DieState::倒地 &&
        mate->pcm && glm::distance(mate->pcm->Position(), fighter.Position()) < Within)
      return mate->pcm->Position();
  return {};
}

// Somewhere about there, or as far into the next zone as one must.
static Vec3 Wander(Vec3 middle, float stride) {
  constexpr float Inside = 0.8f;
  const Circle& zone = DTSNarrowSafetyRangeManager::Now().next;
  Vec3 target = middle + AngleAxis(Random::Range(0.0f, 360.0f), Up) * Forward * stride;
  // Levelled with the centre first, so that the length below measures ground distance and a hill
  // doesn't count.
  target.y = zone.centre.y;
  const Vec3 out = target - zone.centre;
  const float away = glm::length(out), most = zone.radius * Inside;
  // With a radius of 100, most is 80: a target 120 away is pulled to 80 on the same bearing. One
  // at the very centre never gets to the division.
  return away > most ? zone.centre + out * (most / away) : target;
}

// Robots help their mates up, leave the poison, look for better things, by way of the stations too, stay with their
// team, and wander about where the zone will be: it brings them together. The last ones go for each other.
std::optional<Vec3> DaTaoShaModeManager::Goal(const PlayerControllerManager& fighter) const {
  struct Range {
    float looks, wanders;  // metres
  };
  constexpr Range Leader{80, 25}, Others{35, 12};
  const RoomUserInfo& seat = *fighter.PlayerInfo->ORoomUserInfo;
  // The order is the priority: each step returns, so a later one counts only when the earlier have
  // nothing to offer.
  if (const auto mate = MateToHelp(fighter)) return mate;
  // With stride 0 the target is his own place, which Wander pulls into the next zone if it lies
  // too far out.
  if (fighter.isDuQuan()) return Wander(fighter.Position(), 0);
  if (DtsReferee::AreFewLeft())
    if (const auto opponent = NearestOpponent(fighter)) return opponent;
  const Ref<PlayerControllerManager> leader = LeaderOf(seat);
  const bool leads = !leader || leader.Get() == &fighter;
  const Vec3 middle = leads ? fighter.Position() : leader->Position();
  const Range& range = leads ? Leader : Others;
  if (const Ref<DtsReferee> book = DtsReferee::Now()) {
    if (const auto loot = book->FindLoot(seat, middle, range.looks)) return loot;
    if (const auto trip = book->TripOf(seat)) return trip->pad;
  }
  return Wander(middle, range.wanders);
}

void DaTaoShaModeManager::TakeNear(const PlayerControllerManager& fighter) {
  constexpr float Hurt = 0.5f;
  const auto seat = static_cast<uint8_t>(fighter.PlayerInfo->ORoomUserInfo->Loc());
  // PackFor is asked for 100 percent, thus gives the weakest pack that heals fully, or else the
  // strongest. Healing ends the call, so nothing is picked up in it.
  if (const DTSItem* const pack = DtsItems::PackFor(seat, 100); pack && fighter.PlayerInfo->Hp->GetProportion() < Hurt)
    return DtsItems::Use(pack->Index);
  const DTSItem* const thing = DtsReferee::WantedNear(*fighter.PlayerInfo->ORoomUserInfo);
  if (thing) DtsItems::Take(thing->Index);
}

void DaTaoShaModeManager::ReceiveMseeageByChick(const ChickDownProtocol& down) {
  // Only a ServedRoyale follows such messages; with another referee the cast gives null and they
  // are dropped.
  if (auto* const served = dynamic_cast<ServedRoyale*>(Fight::Now()->referee.get())) served->Follow(down);
}

// Everybody sees who sits in a mech. Its message has the mech's place in the list, from 1.
static constexpr int16_t BoardsMech = 110;

void DaTaoShaModeManager::Board(PlayerInfo& driver, JiJiaType mech) {
  const auto& types = JiJiaControl::Types;
  // None becomes -1 and travels as 0, the first mech travels as 1. A mech missing from Types gives
  // their count plus one, which Happen takes for leaving as well.
  const auto place = mech == JiJiaType::None ? -1 : std::ranges::find(types, mech) - std::begin(types);
  Do(driver, {BoardsMech, static_cast<int16_t>(place + 1)});
}

void DaTaoShaModeManager::Happen(PlayerInfo& by, const Deed& deed) {
  if (deed[0] != BoardsMech || !by.pcm) return;
  // Whatever lies outside 1 to the number of types means getting out; this also keeps the index
  // below in bounds.
  if (deed[1] < 1 || deed[1] > static_cast<int>(std::size(JiJiaControl::Types)))
    JiJiaControl::JiJiaLeave(*by.pcm);
  else
    JiJiaControl::JiJiaCall(*by.pcm, JiJiaControl::Types[deed[1] - 1]);
}

// Who lost knows it already.
Routine DaTaoShaModeManager::Celebrate(int team) {
  constexpr double TimeToCheer = 4;
  const RoomInfo::Seat own = GameCache::RoomInfo->GetSelfInfo();
  if (!own || own->teamNumber != team) co_return;
  EffectRecoveryManager::ShowOn(GameCache::UIParent,
                                EffectRecoveryManager::GetEffectGameObject("victory_eff", {1, 1, 1, 1}));
  // The settlement waits for the cheering; if none comes, he leaves the fight without it.
  co_await Seconds(TimeToCheer);
  Settle(false, [] { GameCache::LeaveFight(); });
}

void DaTaoShaModeManager::Settle(bool isWatch, std::function<void()> failed) {
  constexpr int Alone = 1, WholeTeam = 2;
  const RoomInfo& room = *GameCache::RoomInfo;
  // A seat without PlayerInfo counts as a mate. One who is down isn't standing, so a team with
  // only downed mates settles as a whole.
  const bool leavesMates = std::ranges::any_of(room.MyDtsTeamGroup, [&](const RoomInfo::Seat& seat) {
    return !(seat->PlayerInfo && seat->PlayerInfo->IsMain()) && seat->HpDieState == DieState::未死亡;
  });
  const Ref<DtsReferee> referee = DtsReferee::Now();
  ServerAPI::DtsRoomOPFightResult(leavesMates ? Alone : WholeTeam, isWatch, referee ? referee->Deeds() : "",
                                  referee ? referee->TeamPlace() : 0,
                                  {*Instance, [=, failed = std::move(failed)](const Reply& reply) {
                                     // A good reply isn't yet the settlement, whose screen opens
                                     // through the callback from OnStarted. If it isn't there
                                     // after 6 seconds, that counts as failed too.
                                     constexpr double Longest = 6;
                                     if (!reply) return failed();
                                     Debuger::Log("{}{}观战结算", leavesMates ? "个人" : "队伍", isWatch ? "" : "无");
                                     // Who was out at once gets none.
                                     Instance->After(Longest, [failed] {
                                       if (!DTSFightResult2::Instance) failed();
                                     });
                                   }});
}

// The start

Routine LandingDirector::Play() {
  constexpr float Sky = 50;  // metres
  // The map covers nearly all: slow machines draw only the sky behind it, not the whole island.
  const Ref<Camera> eye = Get<Camera>();
  const float reach = eye->farClip;
  if (GameCache::DeviceEffectLevel == EffectLevel::低级) eye->farClip = Sky;
  co_await DTSMapUI::ChooseLanding();
  // Put back before the flight, or slow machines would jump with a view of 50 metres.
  eye->farClip = reach;
  Landings::Choose();
  co_await ScenesManager::DTSFlyToTarget();
}
