/*
 * Decides which lesson a player gets next and notes which ones he had. The role's `guide` list is
 * changed here and sent to the server; the Store holds, under keys with the role's id, the lessons
 * he closed and a bookmark for the first fight. Begin picks training, fight or lobby, and in the
 * lobby GuiderClick shows the way. ShowFirstRoom and IsFirstVisit remember a lesson before they
 * lead or answer, so a second call doesn't repeat it.
 */
#include "ui/NewGuiderUI.h"

#include "character/profile/ChangeNameUI.h"
#include "core/MapAction.h"
#include "core/SystemTime.h"
#include "data/CombatRows.h"
#include "data/GameCache.h"
#include "data/MapRows.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/store/store.h"
#include "net/ServerAPI.h"
#include "tutorial/Courses.h"
#include "tutorial/GuiderClick.h"
#include "ui/Loading.h"

namespace {

// In the role's list of finished lessons. -1: he wants none.
constexpr int None = -1, Fight = 1, Training = 100, Rooms = 101, Match = 102, Square = 103;

// With -1 in the list the answer is yes for any lesson, so Remember adds nothing more.
bool Knows(int lesson) {
  const std::string& list = GameCache::GameUserInfo->roleInfo->guide;
  return RoleInfo::Holds(list, lesson) || RoleInfo::Holds(list, None);
}

// Players of servers that send no lessons have seen none.
bool Learns() {
  const std::string& list = GameCache::GameUserInfo->roleInfo->guide;
  return RoleInfo::Holds(list, Training) && !RoleInfo::Holds(list, None);
}

void Tell(int lesson) { ServerAPI::UserOP(Json::Of({{"tp", 3}, {"guide", std::to_string(lesson)}})); }

void Remember(int lesson) {
  if (Knows(lesson)) return;
  // The own copy grows at once, so Knows is right without waiting for the server: "100" becomes
  // "100,1".
  std::string& list = GameCache::GameUserInfo->roleInfo->guide;
  list += (list.empty() ? "" : ",") + std::to_string(lesson);
  Tell(lesson);
}

// Of this player, on this device: numbers of functions
std::string MissedKey() { return Format("MissedLessons{}", Role::OwnId()); }

void Lead(FunctionType type) {
  GuiderClick::Show(type, [type](bool followed) {
    // Nothing is noted if he followed it, or if the user's data are gone by then.
    if (followed || !GameCache::GameUserInfo || !GameCache::GameUserInfo->roleInfo) return;
    const std::string list = Store::GetText(MissedKey());
    Store::Set(MissedKey(), list + (list.empty() ? "" : ",") + std::to_string(static_cast<int>(type)));
  });
}

}  // namespace

std::optional<FunctionType> NewGuiderUI::Missed() {
  const std::string list = Store::GetText(MissedKey());
  if (list.empty()) return {};
  // The one missed longest ago: "5,9" gives 5. It stays in the list until ShowAgain or Forget
  // takes it out.
  return static_cast<FunctionType>(ToInt(Split(list, ",").front()));
}

void NewGuiderUI::ShowAgain(FunctionType type) {
  // Taken out first and shown without a callback, so closing it a second time doesn't put it back.
  Forget(type);
  GuiderClick::Show(type);
}

// Drops the number however often it is there: "5,9,5" without 5 leaves "9".
void NewGuiderUI::Forget(FunctionType type) {
  std::string rest;
  const std::string list = Store::GetText(MissedKey());
  for (const std::string_view one : Split(list, ","))
    if (!one.empty() && ToInt(one) != static_cast<int>(type)) rest += (rest.empty() ? "" : ",") + std::string(one);
  Store::Set(MissedKey(), rest);
}

static std::string BookmarkKey() { return Format("FirstLessons{}", Role::OwnId()); }
std::string NewGuiderUI::Bookmark() { return Store::GetText(BookmarkKey()); }
void NewGuiderUI::SetBookmark(const std::string& place) { Store::Set(BookmarkKey(), place); }

void NewGuiderUI::Begin() {
  if (GameCache::GameUserInfo->roleInfo->name.empty()) return EnterTraining();
  // A bookmark sends him back into the fight although that is in the list already, until
  // AskForName clears it.
  Knows(Fight) && Bookmark().empty() ? MapAction::EnterMain() : FightFirst();
}

void NewGuiderUI::EnterTraining() {
  constexpr int ManHero = 101, WomanHero = 102, Map = 100001;
  Remember(Training);
  RoomInfo& room = RoomInfo::MakeLocal(FightStyle::新手引导);
  room.mapId = Map;
  room.LeftColor = TeamColours::GetColor(1, 1);
  room.RightColor = TeamColours::GetColor(1, 2);
  RoomUserInfo& seat = room.AddSelf();
  // Without a row for that hero the seat keeps what AddSelf gave it.
  if (const Hero* const hero = GameCache::HeroDatas.Find(seat.sex == 1 ? ManHero : WomanHero)) {
    seat.UserEquips = {
        .WeaponID = hero->WeaponId, .TireID = hero->TireId, .ClothID = hero->ClothId, .ShoesID = hero->ShoesId};
    seat.TakeWeaponSkills();
  }
  MapAction::EnterMap(nullptr, "Xinshou_1.xinshouxunlianguan4");
}

void NewGuiderUI::FightFirst() {
  constexpr int Harbour = 201, Robots = 7;
  // Must come before Remember, which sends nothing for a known lesson; the other way round a first
  // start would be sent twice.
  if (Knows(Fight)) Tell(Fight);  // it begins anew
  Remember(Fight);
  SetBookmark("fight");
  RoomInfo& room = RoomInfo::MakeLocal(FightStyle::占地, RoomMatchType::第一场战斗);
  // Cut to nine digits to fit an int: 1,700,000,123 seconds give -700,000,123. Starts within the
  // same second share a number.
  room.grid = -static_cast<int>(SystemTime::syncTimeSecond() % 1'000'000'000);  // its reward comes once for each number
  room.mapId = Harbour;
  room.AddSelf();
  room.AddRobots(Robots);
  MapAction::EnterMap(GameCache::Map.Find(Harbour));
  Courses::BeginWithFight([] { GuiderUI::Accompany(Courses::Arena); });
}

void NewGuiderUI::Leave() {
  // Both, so leaving the training skips the fight as well.
  Remember(Training);
  Remember(Fight);
  GameCache::LeaveFight();
}

void NewGuiderUI::ShowFunction(FunctionType type) {
  if (Learns()) Lead(type);
}

Routine NewGuiderUI::AskForName() {
  // Done before the name is checked, so that the bookmark ends for players with a name too.
  if (!Bookmark().empty()) SetBookmark("");
  if (!GameCache::GameUserInfo->roleInfo->name.empty()) co_return;
  co_await Until([] { return !Loading::Instance; });
  ChangeNameUI::Show();
  co_await Until([] { return !GameCache::GameUserInfo->roleInfo->name.empty(); });
}

void NewGuiderUI::ShowFirstRoom() {
  constexpr int HasFriends = 3;  // level, by now
  if (!Learns()) return;
  // One lesson a call at most: after the way into a match, the rooms wait for a later call, from
  // level 3 on.
  if (!Knows(Match)) {
    Remember(Match);
    Lead(FunctionType::竞技场);
  } else if (!Knows(Rooms) && GameCache::GameUserInfo->roleInfo->level >= HasFriends) {
    Remember(Rooms);
    Lead(FunctionType::None);
  }
}

// Asking uses it up: the true answer puts the square in the list, so don't call it just to look.
bool NewGuiderUI::IsFirstVisit() {
  if (!Learns() || Knows(Square)) return false;
  Remember(Square);
  return true;
}

bool NewGuiderUI::IsOpen() { return static_cast<bool>(GuiderClick::Instance); }
