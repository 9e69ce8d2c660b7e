/*
 * Keeps the state of a room and its seats in step with the server's messages and answers whether a
 * fight can start. UpdateInfo is the entry: it takes the room's own values first, then seat
 * changes, then the users, and last what depends on all of them. Each user goes through
 * UpdateUser, which finds or creates the seat and derives its side, skills and colour. CloneList
 * copies the seats for the fight, and the look-ups choose between the two lists. The messages may
 * be partial, so many values that one doesn't carry keep their former state.
 */
#include "data/RoomInfo.h"

#include "core/Debuger.h"
#include "data/Cell.h"
#include "data/CharacterService.h"
#include "data/CmdRoom.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "data/Role.h"
#include "data/Skill.h"
#include "data/Take.h"
#include "engine/base/clock.h"

namespace {

constexpr double ReadyTime = 19;  // seconds until a full room loses who isn't ready
constexpr int DtsSeats = 32, RevivePlate = 21001;
// A coordinate at or below this means that no landing point is marked.
constexpr float NoMark = -10000;

const char* const SomebodyNotReady = "有人没有准备，不能开始游戏";

// `member` may be a field such as gid or a method such as Loc, since std::invoke takes both. Null
// when no seat matches.
RoomInfo::Seat FindSeat(const RoomInfo::Seats& seats, auto member, int value) {
  const auto found =
      std::ranges::find_if(seats, [&](const RoomInfo::Seat& seat) { return std::invoke(member, *seat) == value; });
  return found == seats.end() ? nullptr : *found;
}

// Without a choice of his own, a player has the skill of his weapon.
void TakeSkill(const Json& entry, const char* key, int& skill, const RoomUserInfo& seat, int Item::* ofWeapon) {
  if (Take(entry, key, skill)) return;
  // The weapon comes from UserEquips, so the equipment has to be read before the skills. If the
  // weapon is unknown or its skill isn't a base skill, the former skill stays.
  const Item* const weapon = Item::GetItemByID(seat.UserEquips.WeaponID);
  if (weapon && GameCache::BaseSkills.Contains(weapon->*ofWeapon)) skill = weapon->*ofWeapon;
}

}  // namespace

// Odd seats are on the left: 1, 3 and 5 against 2, 4 and 6. Whoever calls this has to refresh
// selfColor, which depends on the side.
void RoomUserInfo::SetLoc(int seat) {
  loc = seat;
  IsLeftGroup = seat % 2 == 1;
}

void RoomUserInfo::Binding(Ref<::PlayerInfo> info, Ref<PlayerControllerManager> controller) {
  PlayerInfo = info;
  pcm = controller;
}

// Unpacks the profile into the seat's own fields; the profile itself isn't kept.
void RoomUserInfo::SetInfo(std::string_view info, std::string_view equip) {
  RoleBaseInfo profile;
  profile.SetRoleBaseInfo(info);
  name = profile.name;
  sex = profile.sex;
  characterColor = profile.color;
  eyeColor = profile.eyeColor;
  grade = profile.level;
  step = profile.step;
  UserEquips = UserEquipeds::GetUserEquipeds(equip);
}

void RoomUserInfo::SetController(int roleId) {
  // People have a gid of 0 or more; only negative ones are robots, so gid must be set before this.
  if (gid >= 0) return;
  isRobot = true;
  robotControllerID = roleId;
  const bool before = IsRobotController;
  // An id of 0 leaves the former answer in place.
  if (robotControllerID != 0) IsRobotController = robotControllerID == Role::OwnId();
  Debuger::Log("{} <color=#FF83FA>IsRobotController:{}</color>", name, IsRobotController);
  // Tells listeners only of a real change, since this runs with each update of the seat.
  if (before != IsRobotController) controllerChanged(*this);
}

// Sets both skills back to those of the weapon, without asking BaseSkills as TakeSkill does. An
// unknown weapon changes nothing.
void RoomUserInfo::TakeWeaponSkills() {
  if (const Item* const weapon = Item::GetItemByID(UserEquips.WeaponID)) {
    trueGrandeSkillId = weapon->SkillID3;
    trueActiveSkillId = weapon->SkillID2;
  }
}

// The style, its rules and the number of seats belong together, so fightStyle shouldn't be
// assigned on its own.
void RoomInfo::SetMFightStyle(FightStyle style) {
  fightStyle = style;
  rules = &FightRules::Of(style);
  PersonLimit = IsDaLuanDouMode() ? 6 : 8;
}

int RoomInfo::AlivePlayerCount() const { return alivePlayerCount; }

void RoomInfo::SetAlivePlayerCount(int count) {
  alivePlayerCount = count;
  Debuger::Log("--------------alivePlayerCount:{}", count);
}

// An empty text keeps the former points; any other replaces them all.
void RoomInfo::SetDtsMapItemStr(std::string_view text) {
  if (text.empty()) return;
  DtsMapItems.clear();
  for (const std::string_view entry : Split(text, Semicolons)) {
    // Catches per entry, so that one malformed point is logged and the others are still read.
    try {
      MapItemData point = MapItemData::Parse(entry);
      // Only grows: clearing the points doesn't set it back, so it covers earlier texts as well.
      MaxItemID = std::max(MaxItemID, point.Id);
      // Of two entries with one Id, the later stays.
      DtsMapItems.insert_or_assign(point.Id, std::move(point));
    } catch (const CellFault& fault) {
      LogError("{}", fault.what());
    }
  }
}

void RoomInfo::SetDtsBombardmentStr(std::string_view text) {
  if (text.empty()) return;
  DtsBombardmentList.clear();
  for (const std::string_view id : Split(text, ",，")) DtsBombardmentList.push_back(ToInt(id));
}

// Empties the room after the player left it. FightRoomUserList isn't touched, so the seats copied
// for a fight outlast this.
void RoomInfo::Clean() {
  grid = groid = maxNumb = 0;
  state = RoomStatus::创建;
  serverIpPort.clear();
  RoomUserList.clear();
  willDetailPiexlDataOfWatchBattle.clear();
  isWatchBattleStyle = false;
}

// The order matters: UpdateUser needs the colours, the style and the owner's id, and the ready
// countdown needs PersonLimit and the final number of users.
void RoomInfo::UpdateInfo(const Json& data) {
  Take(data, "roomType", MRoomMatchType);
  Take(data, "grid", grid);
  Take(data, "roomNum", roomNum);
  UpdateRoomColor(data);
  Take(data, "roomName", name);
  if (Take(data, "isPw", RoomPassword)) isPasswordRoom = !RoomPassword.empty();
  Take(data, "state", state);
  if (FightStyle style; Take(data, "model", style)) {
    SetMFightStyle(style);
    canUseLocList.resize(static_cast<size_t>(PersonLimit));
    // Numbers the seats from 1 up to PersonLimit: 1 to 6 or 1 to 8.
    std::iota(canUseLocList.begin(), canUseLocList.end(), 1);
  }
  Take(data, "map", mapId);
  Take(data, "ugcMapName", ugcMapName);
  Take(data, "ownerId", groid);
  UpdateIPPort(data);
  // Kept as a member because UpdateSeatChange and UpdateDTSData read it; it has to be set before
  // both.
  tp = data["tp"].Int();
  UpdateSeatChange(data);
  // The whole room: who left while the link was lost isn't in it.
  if (tp == 0 && data.Has("users"))
    std::erase_if(RoomUserList, [&](const Seat& seat) {
      return std::ranges::none_of(data["users"], [&](const Json& user) { return user["gid"].Int() == seat->gid; });
    });
  // Adds and updates only. Apart from the whole-room case above, a user missing from the list
  // keeps the seat.
  for (const Json& entry : ListUnder(data, "users")) UpdateUser(entry);
  UpdateReadyFinalTime();
  // After the users, because the bag's reset copies what each of them wears.
  UpdateDTSData(data);
  // Last, so that the settlement callbacks find the room already up to date.
  if (tp != CmdRoom::Settlement) return;
  if (fightStyle == FightStyle::大逃杀)
    GameDelegateMgr::CallDTSSettlementCallBack(data);
  else
    GameDelegateMgr::CallSettlementCallBack(data);
}

// "1,3,2" means colours 1 and 3 of group 2; "1,3" takes them from group 0. The centre is always
// colour 2 of the group.
void RoomInfo::UpdateRoomColor(const Json& data) {
  colorGroup = 0;
  // Held in a local, because the parts are views into it.
  const std::string colours = data["colors"].String();
  const std::vector<std::string_view> parts = Split(colours, ",");
  if (parts.size() < 2) return;
  if (parts.size() == 3) colorGroup = ToInt(parts[2]);
  LeftColor = TeamColours::GetColor(colorGroup, ToInt(parts[0]));
  RightColor = TeamColours::GetColor(colorGroup, ToInt(parts[1]));
  CenterColor = TeamColours::GetColor(colorGroup, 2);
}

void RoomInfo::UpdateIPPort(const Json& data) {
  const std::string address = data["serverIpPort"].String();
  const std::vector<std::string_view> parts = Split(address, ":");
  // Only the first pair is used: "a:1:b:2" gives "a:1". With any other number of parts the former
  // server stays.
  if (parts.size() == 2 || parts.size() == 4) fightServer = Format("{}:{}", parts[0], parts[1]);
}

void RoomInfo::UpdateSeatChange(const Json& data) {
  const int gid = data["gid"].Int();
  if (tp == CmdRoom::LeaveGameRoom && data.Has("gid")) {
    // When the player himself leaves, the whole room is emptied, not just his seat.
    if (gid == Role::OwnId()) return Clean();
    std::erase_if(RoomUserList, [gid](const Seat& seat) { return seat->gid == gid; });
    return;
  }
  const Seat seat = FindSeat(RoomUserList, &RoomUserInfo::gid, gid);
  // A change for somebody who has no seat here is ignored.
  if (!seat) return;
  // The colour follows at once, since a new seat may be on the other side.
  if (tp == CmdRoom::ChangeCamp) seat->SetLoc(data["loc"].Int()), UpdateSelfColor(*seat);
  if (tp == CmdRoom::ReadyBeginGame || tp == CmdRoom::ChangeRobotState) seat->Ready = data["ready"].Int() == 1;
}

// Creates the seat on first sight and otherwise updates it in place, so that whoever holds it,
// FightRoomUserList included, sees the change.
void RoomInfo::UpdateUser(const Json& entry) {
  const int gid = entry["gid"].Int();
  Seat seat = FindSeat(RoomUserList, &RoomUserInfo::gid, gid);
  if (!seat) seat = RoomUserList.emplace_back(std::make_shared<RoomUserInfo>());
  // Before the colour at the end, which in 大逃杀 depends on the team read here.
  UpdataDTSUserInfo(entry, *seat);
  seat->gid = seat->cid = gid;
  seat->SetLoc(entry["loc"].Int());
  seat->Ready = entry["ready"].Int() == 1;
  // Compares with the owner known now, which is why UpdateInfo reads "ownerId" before the users.
  seat->isOwner = gid == groid;
  seat->titleId = entry["title"].Int();
  UpdateIsInScene(entry, *seat);
  // Before the two skills, which fall back on the weapon in this equipment.
  seat->SetInfo(entry["info"].String(), entry["equipIds"].String());
  UpdateActiveSkill(entry, *seat);
  UpdateGrandeSkill(entry, *seat);
  // Without the key the former list stays; an empty text clears it.
  if (entry.Has("runeTp")) {
    seat->runeTpList.clear();
    const std::string chips = entry["runeTp"].String();
    for (const std::string_view attribute : Split(chips, ","))
      if (!attribute.empty()) seat->runeTpList.push_back(ToInt(attribute));
  }
  if (entry.Has("innate")) seat->talents = CharacterService::ReadTalents(entry["innate"].String());
  UpdateRobotController(entry, *seat);
  // At the end, when both the seat's side and its team are known.
  UpdateSelfColor(*seat);
}

void RoomInfo::UpdataDTSUserInfo(const Json& entry, RoomUserInfo& seat) {
  if (const Json* const tag = entry.Find("tag")) {  // where he wants to land
    const std::string text = tag->String();
    const std::vector<std::string_view> parts = Split(text, ",");
    // The text holds x and z: "120.5,-40" becomes the point (120.5, 0, -40).
    const auto x = ParseFloat(parts[0]), z = ParseFloat(parts.size() > 1 ? parts[1] : "");
    if (x && z) {
      seat.SceneFlyPoint = {*x, 0, *z};
      // One coordinate above NoMark is enough; "-10000,-10000" takes the mark away.
      seat.isSignPoint = *x > NoMark || *z > NoMark;
      Debuger::Log("更新标记：{}", text);
    }
    // Also runs when the numbers couldn't be read and the former mark stayed.
    GameDelegateMgr::CallDTSRoomInfoChange();
  }
  if (entry.Has("captain")) {
    seat.isCaptain = entry["captain"].Int() == 1;
    Debuger::Log("{}是否是队长：{}", seat.name, seat.isCaptain);
  }
  // The remainder keeps the colour index below the number of team colours, so higher team numbers
  // start again from the first.
  if (Take(entry, "tno", seat.teamNumber)) seat.teamColorIdx = seat.teamNumber % TeamColours::DtsTeams;
}

void RoomInfo::UpdateIsInScene(const Json& entry, RoomUserInfo& seat) { Take(entry, "iis", seat.isInScene); }

void RoomInfo::UpdateActiveSkill(const Json& entry, RoomUserInfo& seat) {
  TakeSkill(entry, "wqd", seat.trueActiveSkillId, seat, &Item::SkillID2);
}

void RoomInfo::UpdateGrandeSkill(const Json& entry, RoomUserInfo& seat) {
  TakeSkill(entry, "fwq", seat.trueGrandeSkillId, seat, &Item::SkillID3);
}

void RoomInfo::UpdateRobotController(const Json& entry, RoomUserInfo& seat) {
  // A robot without a "ctId" is controlled by this player. For people the call has no effect.
  seat.SetController(entry.Has("ctId") ? entry["ctId"].Int() : Role::OwnId());
}

void RoomInfo::UpdateSelfColor(RoomUserInfo& seat) const {
  // 大逃杀 colours by team, every other style by the side of the room.
  if (fightStyle == FightStyle::大逃杀)
    seat.selfColor = TeamColours::GetDTSQxColor(seat.teamColorIdx).ToColor();
  else
    seat.selfColor = (seat.IsLeftGroup ? LeftColor : RightColor).ToColor();
}

void RoomInfo::UpdateReadyFinalTime() {
  const bool full = static_cast<int>(RoomUserList.size()) == PersonLimit;
  // Only seats that aren't ready get a time, and 0 stops their countdown while the room isn't
  // full. A ready seat keeps an old value that means nothing.
  for (const Seat& seat : RoomUserList)
    if (!seat->Ready) seat->readyFinalTime = full ? Time::Now() + ReadyTime : 0;
}

void RoomInfo::UpdateDTSData(const Json& data) {
  if (int plan = 0; Take(data, "dtsPlan", plan)) {
    Debuger::Log("dtsPlan:{}", plan);
    // A plan of 0 doesn't replace the one in use.
    if (plan) DtsNarrowID = plan;
  }
  if (Take(data, "dtsItemPlan", DtsItemPlan)) Debuger::Log("dtsItemPlan:{}", DtsItemPlan);
  // Looks at tp and the style, which UpdateInfo has set by now, so the bag is reset only by the
  // message that starts the fight.
  if (fightStyle == FightStyle::大逃杀 && tp == CmdRoom::StartFight) ResetDtsBag();
}

// Everybody starts with what they wear and a revive nameplate.
void RoomInfo::ResetDtsBag() {
  // Without a logged-in player there is no bag to fill.
  if (!GameCache::GameUserInfo) return;
  Role& role = *GameCache::GameUserInfo;
  role.DTSCharacterItemList.clear();
  role.DTSCharacterEquipList.clear();
  role.DTSAllPlayerEquip.clear();
  GameCache::DTSItemList.clear();
  // Remembers the outfit from the room as the equipment each player starts with.
  for (const Seat& seat : RoomUserList) seat->DTSDefaultEquip = seat->UserEquips.Equipids;
  const Item* const plate = Item::GetItemByID(RevivePlate);
  const Seat self = GetSelfInfo();
  // Covers all 32 seats, taken or not, so that a plate exists for each possible holder.
  for (int seat = 1; seat <= DtsSeats; ++seat) {
    DTSItem item;
    // The plate of seat 5 has the index -5, which makes it unique and leads back to its holder.
    item.Index = static_cast<int16_t>(-seat);
    item.Holder = static_cast<uint8_t>(seat);
    item.Effect = item.Equiped = true;
    item.HP = item.MaxHP = 100;
    item.ItemId = RevivePlate;
    // Without a table row for the plate, the item keeps its default types.
    if (plate) item.ItemType = plate->Type, item.ItemType1 = plate->Subtype1;
    GameCache::DTSItemList[item.Index] = item;
    // The own bag gets only the own plate; the others are known through DTSItemList.
    if (self && self->Loc() == seat)
      role.DTSCharacterItemList.push_back({.ID = item.Index, .ItemID = RevivePlate, .Qty = 1});
    // Looks like a statement without effect, but operator[] creates the seat's empty list.
    role.DTSAllPlayerEquip[item.Holder];
  }
  Debuger::LogError("大逃杀初始装备初始化完成:{}", GameCache::DTSItemList.size());
}

// Copies the list, not the users: somebody who leaves the room later stays in the fight's list,
// while changes to a user show in both.
void RoomInfo::CloneList() {
  FightRoomUserList = RoomUserList;
  MyDtsTeamGroup.clear();
  DtsCaptainUsers.clear();
  MyDtsCaptainUserInfo = nullptr;
  const Seat self = GetSelfInfo();
  std::map<int, int> sizes;  // of the teams
  for (const Seat& seat : RoomUserList) {
    // Numbers the members of each team from 0 in the order of the room's list: three of one team
    // get 0, 1 and 2. The sorting below doesn't change these numbers.
    seat->TeamIdx = sizes[seat->teamNumber]++;
    if (self && seat->teamNumber == self->teamNumber) {
      MyDtsTeamGroup.push_back(seat);
      if (seat->isCaptain) MyDtsCaptainUserInfo = seat;
    }
    if (seat->isCaptain) {
      // At most one captain per team: a later one in the list replaces the earlier.
      std::erase_if(DtsCaptainUsers, [&](const Seat& other) { return other->teamNumber == seat->teamNumber; });
      DtsCaptainUsers.push_back(seat);
    }
  }
  std::ranges::sort(MyDtsTeamGroup, {}, [](const Seat& seat) { return seat->Loc(); });
}

// Null when the player has no seat, as after Clean.
RoomInfo::Seat RoomInfo::GetSelfInfo() { return FindSeat(RoomUserList, &RoomUserInfo::gid, Role::OwnId()); }

// Looks only in the list that was asked for, unlike the two look-ups below, which fall back from
// the fight to the room.
RoomInfo::Seat RoomInfo::GetRoomUser(int userId, Where tp) const {
  return FindSeat(tp == InFight ? FightRoomUserList : RoomUserList, &RoomUserInfo::gid, userId);
}

// Seats are compared as they are now. With InFight, the room's list is tried when nobody in the
// fight has the seat.
RoomInfo::Seat RoomInfo::GetRoomUserByLoc(int loc, Where tp) const {
  if (tp == InFight)
    if (Seat seat = FindSeat(FightRoomUserList, &RoomUserInfo::Loc, loc)) return seat;
  return FindSeat(RoomUserList, &RoomUserInfo::Loc, loc);
}

// The owner is found by groid, not by the seats' isOwner, which is only refreshed when a user is
// updated.
RoomInfo::Seat RoomInfo::GetRoomOwnerInfo(Where tp) const {
  if (tp == InFight)
    if (Seat seat = FindSeat(FightRoomUserList, &RoomUserInfo::gid, groid)) return seat;
  return FindSeat(RoomUserList, &RoomUserInfo::gid, groid);
}

bool RoomInfo::IsRoomOwner() const { return Role::OwnId() == groid; }

int RoomInfo::People() const {
  return static_cast<int>(std::ranges::count(RoomUserList, false, [](const Seat& seat) { return seat->isRobot; }));
}

bool RoomInfo::NotConnectFightStyle() const { return rules->alone; }
// Either there is no address, or the style can be played alone and nobody but one person is in the
// room.
bool RoomInfo::IsNotConnectToFightServer() const {
  return serverIpPort.empty() || (NotConnectFightStyle() && IsAllRobot());
}

// Rejoining or watching needs the server even in a room that could otherwise be played without it,
// but never without an address.
bool RoomInfo::IsNeedConnectToFightServer() const {
  return !IsNotConnectToFightServer() || (!serverIpPort.empty() && (IsRejoinFight || isWatchBattleStyle));
}

// True with exactly one person, whatever the number of robots. A room of robots alone, or an empty
// one, gives false.
bool RoomInfo::IsAllRobot() const {
  return std::ranges::count_if(RoomUserList, [](const Seat& seat) { return !seat->isRobot; }) == 1;
}

// An empty answer means yes; otherwise it is the message to show. Robots have to be ready too.
std::string RoomInfo::IsMarryCanStart() const {
  return std::ranges::all_of(RoomUserList, [](const Seat& seat) { return seat->Ready; }) ? "" : SomebodyNotReady;
}

// Checks readiness first, so that its message goes before the one about the sides.
std::string RoomInfo::IsCanStart() const {
  if (std::string why = IsMarryCanStart(); !why.empty()) return why;
  if (rules->start == FightRules::Start::AtOnce) return "";  // against monsters, nobody else is needed
  const auto left = std::ranges::count_if(RoomUserList, [](const Seat& seat) { return seat->IsLeftGroup; });
  // Doubles the left side instead of halving the total: with 2 of 5 on the left, 5 / 2 would round
  // to 2 and pass, while 4 isn't 5.
  return left * 2 == static_cast<int64_t>(RoomUserList.size()) ? "" : "两边人数不对等";
}

// The sides needn't be equal here, but two seats must be taken; robots count among them.
std::string RoomInfo::DLDCanStart() const {
  if (std::string why = IsMarryCanStart(); !why.empty()) return why;
  return RoomUserList.size() < 2 ? "房间人数必须大于1人！" : "";
}
