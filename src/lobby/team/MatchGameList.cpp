/*
 * Supplies the team's side of GameRoomList: how an entry is read, what its state is called, and
 * which server request stands behind each action, with the reply handed on to the caller. The list
 * closes itself once the player is in a different team.
 */
#include "lobby/team/MatchGameList.h"

#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/TeamInfo.h"
#include "lobby/team/MatchRoomUI.h"
#include "net/ServerAPI.h"
#include "ui/Screens.h"

static const Screens::Is screen("MatchGameList", [](int) { MatchGameList::Show(); });

void MatchGameList::Show(std::function<void()> callback) {
  OpenAs(ComponentTypeOf<MatchGameList>(), false, std::move(callback));
}

// Whoever comes into another team stands in its lobby.
void MatchGameList::OnStarted() {
  GameRoomList::OnStarted();
  // The team id is captured when the list opens. Opened from team 12, it stays for news of 12 or
  // of no team, and closes for team 15.
  GameDelegateMgr::RegTeamInfoChange(*this, [this, team = GameCache::TeamInfos->Tid] {
    if (GameCache::TeamInfos->Tid > 0 && GameCache::TeamInfos->Tid != team) Close();
  });
}

GameRoomList::Room MatchGameList::Read(const Json& entry) const {
  // The base class reads its fields first; number and name are then set from the team's own keys.
  Room room = GameRoomList::Read(entry);
  room.number = entry["tid"].Int();
  room.name = entry["cn"].String() + "的房间";
  return room;
}

std::string MatchGameList::StateText(const Room& room) const {
  return room.state == RoomStatus::匹配中 ? "匹配中" : room.state == RoomStatus::战斗 ? "游戏中" : "点击进入";
}

std::string MatchGameList::Closed(const Room& room) const {
  if (room.state == RoomStatus::匹配中) return "此房间已经开始匹配，请耐心等待！";
  return room.state == RoomStatus::战斗 ? "此房间已经开始战斗，请耐心等待！" : "";
}

void MatchGameList::Ask(const std::string&, OnReply reply) { ServerAPI::TeamOPGetTeamList(std::move(reply)); }
void MatchGameList::Join(int number, const std::optional<std::string>& password, OnReply reply) {
  // An absent password goes out just like an empty one.
  ServerAPI::TeamOPJoinTeam(number, 0, password.value_or(""), std::move(reply));
}
void MatchGameList::Create(OnReply reply) {
  ServerAPI::TeamOPCreatTeam(static_cast<int>(TeamMatchType::More), static_cast<int>(FightStyle::随机模式),
                             std::move(reply));
}
void MatchGameList::FastJoin(OnReply reply) { ServerAPI::TeamOPFastJoin(std::move(reply)); }
void MatchGameList::RoomInfoUIShow() { MatchRoomUI::Show(); }
