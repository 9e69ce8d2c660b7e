/*
 * Keeps the player's team in step with the server. RefresData merges a message's keys into the
 * team, then goes through its users: Update adds or changes a member, while a leaving removes one.
 * UserList holds the members by value, so a pointer from Find is good only until the list changes.
 * Notices go out through GameDelegateMgr, and Say also puts them into the player's chat.
 */
#include "data/TeamInfo.h"

#include "core/Debuger.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Role.h"
#include "data/Take.h"

namespace {
enum TeamChange { Created = 1, Joined = 2, Left = 3, AllAnew = 8, Disconnected = 11, Dissolved = 15, DayModes = 17 };
}

void TeamItemData::SetInfo(std::string text) {
  info = std::move(text);
  // Gid must be set by now; Update sees to that before it calls SetInfo.
  baseinfo.roleId = Gid;
  baseinfo.SetRoleBaseInfo(info);
}

void TeamItemData::SetEquip(std::string text) {
  equip = std::move(text);
  Wear(equip);
}

TeamItemData* TeamInfo::Find(int gid) {
  const auto found = std::ranges::find(UserList, gid, &TeamItemData::Gid);
  return found == UserList.end() ? nullptr : &*found;
}

void TeamInfo::Clean() {
  Tid = State = Toid = teammode = map = mstate = 0;
  UserList.clear();
  teamname = "备战房间";
}

bool TeamInfo::IsRoomOwner() const { return Toid == Role::OwnId(); }
bool TeamInfo::IsDaLuanDouMode() const { return teammode == 3 || teammode == 4; }

void TeamInfo::RefresData(const Json& data) {
  const int tp = data["tp"].Int();
  Take(data, "ttp", ttp);
  Take(data, "tid", Tid);
  Take(data, "state", State);
  Take(data, "tm", teammode);
  Take(data, "map", map);
  Take(data, "isPw", isPw);
  Take(data, "roomName", teamname);
  // Stands before the next lines so that an mstate or toid in the same message outlasts the reset.
  if (tp == Dissolved) Clean();
  Take(data, "mstate", mstate);
  if (tp == Disconnected)
    std::erase_if(UserList, [gid = data["gid"].Int()](const TeamItemData& member) { return member.Gid == gid; });
  Take(data, "toid", Toid);
  // Take comes first, so the text is stored for any tp, while the list is rebuilt for DayModes
  // only.
  if (Take(data, "daymodel", GameCache::daymodel) && tp == DayModes) {
    GameCache::RoomMode.clear();
    for (const std::string_view mode : Split(GameCache::daymodel, ",")) GameCache::RoomMode.push_back(ToInt(mode));
  }
  Take(data, "dayweapon", GameCache::dayweapon);
  if (tp == AllAnew) UserList.clear();

  for (const Json& entry : ListUnder(data, "users")) {
    if (tp != Left) {
      Update(entry, tp);
      continue;
    }
    const int gid = entry["gid"].Int();
    if (const TeamItemData* const member = Find(gid)) {
      // The name is read before the member goes. Listeners may change the list, so the erasure
      // searches by gid again instead of using the pointer.
      GameDelegateMgr::CallTeamChatChange(member->baseinfo.name + "离开了。");
      std::erase_if(UserList, [gid](const TeamItemData& other) { return other.Gid == gid; });
    }
    if (gid == Role::OwnId()) return Clean();
  }
}

void TeamInfo::Update(const Json& entry, int tp) {
  const int gid = entry["gid"].Int();
  TeamItemData* const known = Find(gid);
  TeamItemData& member = known ? *known : UserList.emplace_back();
  // A gid or loc of 0 keeps the old value, whereas ready and title are overwritten even by 0.
  if (gid) member.Gid = gid;
  if (const int loc = entry["loc"].Int()) member.Loc = loc;
  member.Ready = entry["ready"].Int() != 0;
  member.TitleID = entry["title"].Int();
  if (std::string info = entry["info"].String(); !info.empty()) member.SetInfo(std::move(info));
  bool changed = false;
  if (std::string equip = entry["equipIds"].String(); !equip.empty()) {
    // A first outfit is no change, so newcomers cause no such notice.
    changed = !member.equip.empty() && member.equip != equip;
    member.TaozhuangId = entry["emboitement"].Int();
    member.SetEquip(std::move(equip));
    if (changed) Debuger::Log("房间更换装备：{}", member.equip);
  }
  // Who hears a notice may change the team: the member is not touched after it.
  const std::string name = member.baseinfo.name;
  if (changed) Say(name + "更换了装备");
  if (tp == Created || tp == Joined) Say(name + "加入战场");
}

void TeamInfo::Say(const std::string& notice) {
  GameDelegateMgr::CallTeamChatChange(notice);
  if (GameCache::GameUserInfo)
    GameCache::GameUserInfo->roleChat.push_back({.content = notice, .type = static_cast<int>(ChatType::匹配队伍)});
}
