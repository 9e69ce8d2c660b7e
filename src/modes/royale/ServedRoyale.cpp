/*
 * Plays a battle royale in which the fight server's word counts. Join sets the book to follow and
 * begins it before it joins. Follow then compares a server message with what is known here: items
 * that differ are applied, and life state, health and damage go into the book for the seats it can
 * match. In a frame the base class works first and the book decides after it. EndHere settles the
 * pay once there is a connection or patience has run out.
 */
#include "modes/royale/ServedRoyale.h"

#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/Fight.h"
#include "fight/link/ChickDownProtocol.h"
#include "modes/royale/DaTaoShaModeManager.h"
#include "modes/royale/DtsItems.h"
#include "modes/royale/ui/DTSFightResult2.h"
#include "net/SocketLogic.h"

Routine ServedRoyale::Join() {
  book.follows = true;
  book.Begin();
  co_await ServerReferee::Join();
  if (!wasHere) GameCache::RoomInfo->IsRejoinFight = false;  // he comes late, and lands like everybody
}

// Each client asks for its own pay: nobody but the clients knows the places.
void ServedRoyale::EndHere() {
  constexpr double Patience = 25, OnItsWay = 8;  // seconds
  if (Fight::Now()->state == GameStaue::结束) return;
  // The deadline is a parameter and not a capture: parameters are copied into the coroutine's own
  // frame, while captures stay in the lambda object, which is gone when EndHere returns.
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
  ServerReferee::EachFrame();
  book.Decide();
  for (const RoomInfo::Seat& seat : GameCache::RoomInfo->FightRoomUserList)
    if (seat->pcm) seat->PlayerInfo->SetInDuQuan(seat->HpDieState != DieState::死亡 && seat->pcm->isDuQuan());
}

// What the sea costs, the server says.
void ServedRoyale::Fall(PlayerControllerManager& fighter, int, int weapon) {
  if (fighter.PlayerInfo->RunsHere()) DtsReferee::ThrowAshore(fighter, weapon);
}

void ServedRoyale::Follow(const ChickDownProtocol& down) {
  const auto standing = [](const DTSItem& one) {
    return std::tuple(one.Holder, one.Equiped, one.Boxid, one.Effect, one.HP);
  };
  std::vector<DTSItem> changes;
  for (const DTSItem& item : down.receiveDtsItemData)
    if (const DTSItem* const known = DtsItems::Find(item.Index); known && standing(item) != standing(*known))
      changes.push_back(item);
  if (!changes.empty()) DtsItems::Apply(changes);
  const RoomInfo& room = *GameCache::RoomInfo;
  for (size_t i = 0; i < down.PlayerAndRobots.size(); ++i) {
    const DownProtocolItem& item = down.PlayerAndRobots[i];
    // Entry 0 belongs to place 1. An offline entry counts only with Blood 0, so a death still gets
    // through after a player has dropped out.
    const bool isKnown = item.isThere && (item.isOnline || item.Blood == 0);
    const RoomInfo::Seat seat = isKnown ? room.GetRoomUserByLoc(static_cast<int>(i + 1), RoomInfo::InFight) : nullptr;
    if (!seat || !seat->pcm) continue;
    const DieState state = item.Blood == 0                         ? DieState::死亡
                           : item.Action() == SkillState::受伤倒地 ? DieState::倒地
                                                                   : DieState::未死亡;
    // Blood is a percentage: 40 with a maximum of 850 gives 340.
    book.Follow(*seat, state, seat->PlayerInfo->Hp->Max * item.Blood / 100, item.KillMeUserId());
    book.SetDamage(seat->gid, item.AddScore);
  }
}
