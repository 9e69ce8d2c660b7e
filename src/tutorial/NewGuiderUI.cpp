#include "tutorial/NewGuiderUI.h"

#include "character/profile/ChangeNameUI.h"
#include "core/GameCache.h"
#include "core/SystemTime.h"
#include "data/CombatRows.h"
#include "data/MapRows.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "fight/flow/MapAction.h"
#include "net/ServerAPI.h"
#include "startup/Loading.h"
#include "tutorial/Courses.h"
#include "tutorial/GuiderClick.h"

namespace {

// In the role's list of finished lessons. -1: he wants none.
constexpr int None = -1, Fight = 1, Training = 100, Rooms = 101, Match = 102, Square = 103;

bool Knows(int lesson) {
  const std::string& list = GameCache::GameUserInfo->roleInfo->guide;
  return RoleInfo::Holds(list, lesson) || RoleInfo::Holds(list, None);
}

// Players of servers that send no lessons have seen none.
bool Learns() {
  const std::string& list = GameCache::GameUserInfo->roleInfo->guide;
  return RoleInfo::Holds(list, Training) && !RoleInfo::Holds(list, None);
}

void Remember(int lesson) {
  if (Knows(lesson)) return;
  std::string& list = GameCache::GameUserInfo->roleInfo->guide;
  const std::string number = std::to_string(lesson);
  list += (list.empty() ? "" : ",") + number;
  ServerAPI::UserOP(Json::Of({{"tp", 3}, {"guide", number}}));
}

}  // namespace

void NewGuiderUI::Begin() {
  const bool hasName = !GameCache::GameUserInfo->roleInfo->name.empty();
  if (Knows(Training)) return MapAction::EnterMain();
  if (!hasName) return EnterTraining();
  Knows(Fight) ? MapAction::EnterMain() : FightFirst();
}

void NewGuiderUI::EnterTraining() {
  constexpr int ManHero = 101, WomanHero = 102, Map = 100001;
  Remember(Training);
  RoomInfo& room = RoomInfo::MakeLocal(FightStyle::新手引导);
  room.mapId = Map;
  RoomUserInfo& seat = room.AddSelf();
  if (const Hero* const hero = GameCache::HeroDatas.Find(seat.sex == 1 ? ManHero : WomanHero)) {
    seat.UserEquips = {
        .WeaponID = hero->WeaponId, .TireID = hero->TireId, .ClothID = hero->ClothId, .ShoesID = hero->ShoesId};
    seat.TakeWeaponSkills();
  }
  MapAction::EnterMap(nullptr, "Xinshou_1.xinshouxunlianguan4");
}

void NewGuiderUI::FightFirst() {
  constexpr int Harbour = 201, Robots = 7;
  Remember(Fight);
  RoomInfo& room = RoomInfo::MakeLocal(FightStyle::占地, RoomMatchType::第一场战斗);
  room.grid = -static_cast<int>(SystemTime::syncTimeSecond() % 1'000'000'000);  // its reward comes once for each number
  room.mapId = Harbour;
  room.AddSelf();
  room.AddRobots(Robots);
  MapAction::EnterMap(GameCache::Map.Find(Harbour));
  Courses::BeginWithFight([] { GuiderUI::Accompany(Courses::Arena); });
}

void NewGuiderUI::Leave() {
  Remember(Training);
  Remember(Fight);
  GameCache::LeaveFight();
}

void NewGuiderUI::ShowFunction(FunctionType type) {
  if (Learns()) GuiderClick::Show(type);
}

Routine NewGuiderUI::AskForName() {
  if (!GameCache::GameUserInfo->roleInfo->name.empty()) co_return;
  co_await Until([] { return !Loading::Instance; });
  ChangeNameUI::Show();
  co_await Until([] { return !GameCache::GameUserInfo->roleInfo->name.empty(); });
}

void NewGuiderUI::ShowFirstRoom() {
  constexpr int HasFriends = 3;  // level, by now
  if (!Learns()) return;
  if (!Knows(Match)) {
    Remember(Match);
    GuiderClick::Show(FunctionType::竞技场);
  } else if (!Knows(Rooms) && GameCache::GameUserInfo->roleInfo->level >= HasFriends) {
    Remember(Rooms);
    GuiderClick::Show(FunctionType::None);
  }
}

bool NewGuiderUI::IsFirstVisit() {
  if (!Learns() || Knows(Square)) return false;
  Remember(Square);
  return true;
}

bool NewGuiderUI::IsOpen() { return static_cast<bool>(GuiderClick::Instance); }
