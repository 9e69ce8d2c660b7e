#include "modes/royale/ServedRoyale.h"

#include "core/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/Fight.h"
#include "fight/flow/ModeObject.h"
#include "fight/skills/SkillMessage.h"
#include "modes/royale/DTSNarrowSafetyRangeManager.h"
#include "modes/royale/DaTaoShaModeManager.h"
#include "modes/royale/DtsItems.h"
#include "modes/royale/ui/DTSFightResult2.h"
#include "net/SocketLogic.h"

namespace {

constexpr float PerPoint = 10;

int16_t Tenths(float points) {
  return static_cast<int16_t>(std::clamp(std::lround(points * PerPoint), -32767L, 32767L));
}

int16_t SeatOf(const Ref<PlayerControllerManager>& fighter) {
  return static_cast<int16_t>(fighter && fighter->PlayerInfo->ORoomUserInfo ? fighter->PlayerInfo->ORoomUserInfo->Loc()
                                                                            : 0);
}

}  // namespace

Routine ServedRoyale::Join() {
  book.Begin();
  co_await ServerReferee::Join();
}

// Each client asks for its own pay: nobody but the clients knows the places.
void ServedRoyale::EndHere() {
  constexpr double Patience = 25, OnItsWay = 8;  // seconds
  if (Fight::Now()->state == GameStatue::结束) return;
  const auto ask = [](double end) -> Routine {
    co_await Until(
        [end] { return Time::Real() > end || (SocketLogic::Instance && SocketLogic::Instance->Connected()); });
    DaTaoShaModeManager::Instance->Settle(false, [] { GameCache::LeaveFight(); });
    co_await Seconds(OnItsWay);
    if (!DTSFightResult2::Instance) GameCache::LeaveFight();  // he was out before, and is paid
  };
  StartRoutine(*this, ask(Time::Real() + Patience));
}

void ServedRoyale::EachFrame() {
  constexpr double Pause = 0.25;
  ServerReferee::EachFrame();
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  for (const DTSItem& wish : DtsItems::Wishes())
    ModeObject::Do(*own->PlayerInfo, {Wishes, wish.Index, wish.Holder, wish.Effect, wish.Equiped});
  if (DecidesMode()) {
    LetOutWhoLeft();
    return book.Decide();
  }
  for (const RoomInfo::Seat& seat : GameCache::RoomInfo->FightRoomUserList)
    if (seat->pcm) seat->PlayerInfo->SetInDuQuan(seat->HpDieState != DieState::死亡 && seat->pcm->isDuQuan());
  if (Time::Real() < next) return;
  next = Time::Real() + Pause;
  for (const auto& [role, points] : std::exchange(healed, {}))
    if (const Ref<PlayerControllerManager> fighter = GameCache::GetPlayerPCM(role); fighter && Tenths(points))
      ModeObject::Do(*fighter->PlayerInfo, {Heals, Tenths(points)});
}

void ServedRoyale::Hit(PlayerControllerManager& by, PlayerControllerManager& victim, const Blow& blow) {
  if (by.PlayerInfo->RunsHere())
    ModeObject::Do(*by.PlayerInfo, {Hits, SeatOf(victim), Tenths(HarmOf(by, blow)), static_cast<int16_t>(blow.skill)});
}

void ServedRoyale::Heal(PlayerControllerManager& fighter, float change) {
  if (!fighter.PlayerInfo->RunsHere()) return;
  if (DecidesMode())
    book.Heal(fighter, change);
  else
    healed[fighter.PlayerInfo->UserId] += change;
}

void ServedRoyale::Fall(PlayerControllerManager& fighter, int killer, int weapon) {
  if (fighter.PlayerInfo->RunsHere() && !DtsReferee::ThrowAshore(fighter, *this, weapon))
    ModeObject::Do(*fighter.PlayerInfo, {Falls, SeatOf(GameCache::GetPlayerPCM(killer)), static_cast<int16_t>(weapon)});
}

// Whoever decides then: it may have been he.
void ServedRoyale::Leave() {
  const auto message = std::make_shared<DeedMessage>();
  message->numbers = {Leaves, 0};
  if (const Ref<PlayerControllerManager> own = GameCache::MainPlayer()) Tell(*own->PlayerInfo, message);
  ServerReferee::Leave();
}

// Nobody comes upon a fighter whom no one plays. What he had lies where he stood.
void ServedRoyale::LetOutWhoLeft() {
  constexpr int Gone = -5;  // a hazard: nobody can help him
  for (const int role : std::exchange(left, {}))
    if (const Ref<PlayerControllerManager> fighter = GameCache::GetPlayerPCM(role))
      book.Fall(*fighter, fighter->PlayerInfo->AttackID(), Gone);
}

void ServedRoyale::Happen(PlayerInfo& by, const std::vector<int16_t>& deed) {
  const auto number = [&](size_t i) { return i < deed.size() ? deed[i] : int16_t{0}; };
  if (number(0) == Leaves) left.insert(by.UserId);
  if (!DecidesMode() || !by.ORoomUserInfo || !by.pcm) return;
  const RoomInfo::Seat other = GameCache::RoomInfo->GetRoomUserByLoc(number(1), true);
  switch (number(0)) {
    case Hits:
      if (other && other->pcm && number(2) > 0) book.Strike(*by.pcm, *other->pcm, number(2) / PerPoint, number(3));
      return;
    case Heals:
      return book.Heal(*by.pcm, number(1) / PerPoint);
    case Falls:
      return book.Fall(*by.pcm, other ? other->gid : std::min<int>(number(2), 0), number(2));
    case Wishes: {
      DTSItem wish;
      wish.Index = number(1);
      wish.Holder = static_cast<uint8_t>(number(2));
      wish.Effect = number(3) != 0;
      wish.Equiped = number(4) != 0;
      return book.Wish(*by.ORoomUserInfo, wish);
    }
  }
}
