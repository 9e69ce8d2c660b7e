// Rooms that only this client knows.
#include "data/CombatRows.h"
#include "data/GameCache.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/base/random.h"

// The one shared GameCache::RoomInfo is emptied and refilled in place, so whoever holds a
// reference to it sees the new room. No seat is added here; the caller does that afterwards with
// AddSelf.
RoomInfo& RoomInfo::MakeLocal(FightStyle style, RoomMatchType type) {
  constexpr int Schemes = 10;
  RoomInfo& room = *GameCache::RoomInfo;
  // Clean must come first, or it could wipe the values set below.
  room.Clean();
  room.SetAlivePlayerCount(0);
  room.SetMFightStyle(style);
  room.lastFightStyle = style;
  room.MRoomMatchType = type;
  room.groid = Role::OwnId();
  room.colorGroup = Random::Range(0, Schemes);
  // One scheme number goes into all three lookups, so that the colours belong together; the second
  // argument picks left (1), right (0) or centre (2).
  room.LeftColor = TeamColours::GetColor(room.colorGroup, 1);
  room.RightColor = TeamColours::GetColor(room.colorGroup, 0);
  room.CenterColor = TeamColours::GetColor(room.colorGroup, 2);
  return room;
}

RoomUserInfo& RoomInfo::AddSelf(int weapon) {
  const RoleInfo& role = *GameCache::GameUserInfo->roleInfo;
  // The list holds shared pointers, so the returned reference stays valid when further seats make
  // the vector grow.
  RoomUserInfo& seat = *RoomUserList.emplace_back(std::make_shared<RoomUserInfo>());
  seat.gid = seat.cid = Role::OwnId();
  seat.SetLoc(1);
  seat.isOwner = seat.Ready = true;
  seat.name = role.name;
  seat.sex = role.sex;
  seat.characterColor = role.color;
  seat.eyeColor = role.eyeColor;
  seat.grade = role.level;
  seat.step = role.step;
  seat.UserEquips = {.WeaponID = weapon ? weapon : role.WeaponId,
                     .TireID = role.TireId,
                     .ClothID = role.ClothId,
                     .ShoesID = role.ShoesId,
                     .PendantID = role.PendantId,
                     .SuitID = role.TaozhuangId,
                     .FootEffID = role.FootEffId};
  // Has to follow UserEquips, because it takes the skills of the weapon worn at that moment.
  seat.TakeWeaponSkills();
  UpdateSelfColor(seat);
  return seat;
}

// The seat number also makes the id, so two robots on one seat would share a gid. This method
// doesn't check that the seat is free; AddRobots does so before calling.
RoomUserInfo& RoomInfo::AddRobotRoomUser(int loc) {
  constexpr int ForRobots = 3;
  std::vector<const Hero*> outfits;  // that nobody here wears
  // A robot takes its hero's name along with the outfit, which is how worn outfits are recognised
  // here. Once all are taken, the robot keeps the default name and equipment.
  for (const Hero& hero : GameCache::HeroDatas)
    if (hero.Type == ForRobots && !std::ranges::count(RoomUserList, hero.name, &RoomUserInfo::name))
      outfits.push_back(&hero);
  RoomUserInfo& seat = *RoomUserList.emplace_back(std::make_shared<RoomUserInfo>());
  seat.gid = seat.cid = GameCache::MinRobotID + loc;
  seat.SetLoc(loc);
  seat.Ready = true;
  const RoleInfo& role = *GameCache::GameUserInfo->roleInfo;
  seat.characterColor = role.color;
  seat.eyeColor = role.eyeColor;
  // With a player of level 10, seats 1, 2 and 3 give 10, 11 and 9. The lower bound matters for a
  // player of level 1, whose robot on seat 3 would get level 0.
  seat.grade = std::max(1, role.level + loc % 3 - 1);  // about as good as the player
  seat.SetController(Role::OwnId());
  if (!outfits.empty()) {
    const Hero& hero = *outfits[static_cast<size_t>(Random::Range(0, static_cast<int>(outfits.size())))];
    seat.name = hero.name;
    seat.sex = hero.Sex;
    seat.UserEquips = {
        .WeaponID = hero.WeaponId, .TireID = hero.TireId, .ClothID = hero.ClothId, .ShoesID = hero.ShoesId};
  }
  seat.TakeWeaponSkills();
  UpdateSelfColor(seat);
  return seat;
}

void RoomInfo::AddRobots(int count) {
  // Only an added robot lowers count; taken seats are just passed over. With the player on seat 1
  // and a count of 3, robots get seats 2, 3 and 4.
  for (int loc = 1; count > 0; ++loc)
    if (!GetRoomUserByLoc(loc, InLobby)) AddRobotRoomUser(loc), --count;
}
