/*
 * Places the fighters around the middle of the gathering island, gives each seat its starting
 * weapon and supplies referees under whom nobody is hurt. InitComplete places the seats first,
 * then clears and refills the item lists in GameCache and in the own user's Role. Both referees
 * get their harmless rules from the template Safe and differ in the base beneath it and in how one
 * joins. When the island turns out to be gone, they ask the room for the battle instead.
 */
#include "modes/royale/AnQuanDaoModeManager.h"

#include "core/Debuger.h"
#include "data/CmdRoom.h"
#include "data/DTSRoomInfo.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/physics/colliders.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/Fight.h"
#include "modes/royale/DtsItems.h"
#include "net/ServerAPI.h"

static const RegisterComponent<AnQuanDaoModeManager> registered;

// On rings of eight, looking at the middle.
void AnQuanDaoModeManager::Stand(const RoomUserInfo& seat) {
  constexpr int OnRing = 8;
  constexpr float Inmost = 4, Between = 1.5f;  // metres
  if (!seat.pcm) return;
  PlayerControllerManager& fighter = *seat.pcm;
  // Several people would stand in each other there.
  if (fighter.PlayerInfo->IsMain() && GameCache::RoomInfo->People() == 1)
    return fighter.mCharactrerController->Teleport(Vec3(0));
  // Seats count from 1. Seat 10 gets ring 1 and place 1, hence 45 * 1.5 = 67.5 degrees at 5.5 m.
  // Odd rings are turned by half a gap, so that nobody stands right behind another.
  const int ring = (seat.Loc() - 1) / OnRing, place = (seat.Loc() - 1) % OnRing;
  const float turn = 360.0f / OnRing * (static_cast<float>(place) + 0.5f * static_cast<float>(ring % 2));
  const Vec3 way = AngleAxis(turn, Up) * Forward;
  fighter.mCharactrerController->Teleport(way * (Inmost + Between * static_cast<float>(ring)));
  fighter.Object().SetRotation(LookRotation(-way));
}

void AnQuanDaoModeManager::InitComplete() {
  for (const RoomInfo::Seat& seat : GameCache::RoomInfo->FightRoomUserList) Stand(*seat);
  GiveStartingWeapon();
}

void AnQuanDaoModeManager::GiveStartingWeapon() {
  Role& role = *GameCache::GameUserInfo;
  // Cleared before the weapon is looked up, so that nothing of an earlier fight remains even where
  // there is no starting weapon.
  role.DTSCharacterItemList.clear();
  role.DTSCharacterEquipList.clear();
  GameCache::DTSItemList.clear();
  role.DTSAllPlayerEquip.clear();
  const Item* const weapon = DTSRoomInfo::DTSInitEquip();
  if (!weapon) return;
  for (uint8_t seat = 1; seat <= DtsItems::Seats; ++seat) {
    // The index is minus the seat, -3 for seat 3, which gives every starting weapon a key of its
    // own. The same index links the thing in DTSItemList with the entry in DTSAllPlayerEquip.
    DTSItem item{.Index = static_cast<int16_t>(-seat), .ItemId = weapon->ID, .Effect = true, .HP = 100, .Holder = seat};
    item.MaxHP = 100;
    item.Equiped = true;
    item.ItemType = weapon->Type;
    item.ItemType1 = weapon->Subtype1;
    GameCache::DTSItemList[item.Index] = item;
    role.DTSAllPlayerEquip[seat] = {{.ID = item.Index, .EquipID = weapon->ID, .IsEquip = 1, .EquipValue = 100}};
  }
  Debuger::Log("大逃杀初始装备初始化完成:{}", GameCache::DTSItemList.size());
}

namespace {

// There is no such island any more: the fight has begun meanwhile, or the servers have begun anew.
void AskForBattle(const Referee& referee) {
  // Just a refusal ends it, with the room's own message; any other outcome is left alone here.
  ServerAPI::RoomCmdOpr(CmdRoom::RejoinFight, {}, {referee, [](const Reply& reply) {
                                                     if (reply.outcome == Outcome::Refused)
                                                       Referee::GiveUp(reply["msg"].String());
                                                   }});
}

template <class Base>
class Safe : public Base {
 public:
  using Base::Base;
  // Empty on purpose: whatever the base would do to a fighter's health doesn't happen.
  void Hit(PlayerControllerManager&, PlayerControllerManager&, const Blow&) override {}
  void Heal(PlayerControllerManager&, float) override {}
  void Bite(PlayerControllerManager&, int, int, float) override {}
  void Fall(PlayerControllerManager& fighter, int, int) override {
    constexpr double Dazed = 0.8;
    // He is moved solely by the program that runs him. After 0.8 s he may act again.
    if (!fighter.PlayerInfo->RunsHere()) return;
    fighter.mCharactrerController->Teleport(Vec3(0));
    After(fighter, Dazed, [&fighter] { fighter.PlayerInfo->SetCanDoAnything(); });
  }
  void Forgotten() override { AskForBattle(*this); }
};

class Alone : public Safe<LocalReferee> {
 public:
  // Without a fight server there is nothing to go into.
  Routine Join() override { co_return; }
};

class Several : public Safe<ServerReferee> {
 public:
  using Safe::Safe;
  Routine Join() override { co_await GoIn(GameCache::RoomInfo->IsRejoinFight); }

 private:
  void EndHere() override {
    // An end of the connection after the fight has finished is expected and needs no battle.
    if (Fight::Now()->state != GameStaue::结束) AskForBattle(*this);
  }
};

}  // namespace

// The overload without a name decides on this device, the other through the named server.
std::unique_ptr<Referee> AnQuanDaoModeManager::MakeReferee() { return std::make_unique<Alone>(); }
std::unique_ptr<Referee> AnQuanDaoModeManager::MakeReferee(const std::string& server) {
  return std::make_unique<Several>(server);
}
