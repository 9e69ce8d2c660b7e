/*
 * Turns the general room list into one of squads: it overrides how entries are read and worded and
 * which requests go out, while the base keeps the list itself. What a player may do hangs on
 * OwnSquad, which is read anew from the cached room at each use, so joining or leaving shows in
 * the buttons at the next frame. With a squad of his own, the create button goes and fast join
 * leads back to it.
 */
#include "lobby/GuildFightListUI.h"

#include "data/CmdRoom.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "lobby/FightGameList.h"
#include "lobby/RoomScreens.h"
#include "net/ServerAPI.h"
#include "ui/Screens.h"

namespace {

const Screens::Is screen("GuildFightListUI", [](int) { GuildFightListUI::Show(); });

constexpr auto Guilds = static_cast<int>(RoomMatchType::战队赛);

// Of the player; 0: none.
int OwnSquad() { return GameCache::RoomInfo->MRoomMatchType == RoomMatchType::战队赛 ? GameCache::RoomInfo->grid : 0; }

}  // namespace

void GuildFightListUI::Show() { OpenAs(ComponentTypeOf<GuildFightListUI>()); }

void GuildFightListUI::OnFrame() {
  View->CreateBtn->SetShow(OwnSquad() == 0);
  (*View->FastJoinBtn)["Text"]->SetText(OwnSquad() ? "我的小队" : "快速加入");
}

GameRoomList::Room GuildFightListUI::Read(const Json& entry) const {
  constexpr int Seats = 8;
  Room room = GameRoomList::Read(entry);
  const std::string left = entry["lgm"].String(), right = entry["rgm"].String();
  room.number = entry["grid"].Int();
  room.most = Seats;
  room.watchable = false;
  if (room.map < 1) room.map = -1;
  room.name = right.empty() ? left : left + " vs " + right;
  return room;
}

std::string GuildFightListUI::StateText(const Room& room) const {
  return room.state == RoomStatus::战斗 ? "战斗中" : room.state == RoomStatus::匹配 ? "匹配中" : "备战中";
}

std::string GuildFightListUI::PeopleText(const Room& room) const {
  return Format(room.people < room.most ? "<color=#FFFFFF>{}/{}</color>" : "{}/{}", room.people, room.most);
}

// In squad 12 the row of 12 stays open and that of 15 is closed; without a squad no row is.
std::string GuildFightListUI::Closed(const Room& room) const {
  return OwnSquad() && OwnSquad() != room.number ? "已经加入其他小队！" : "";
}

void GuildFightListUI::Ask(const std::string& search, OnReply reply) {
  ServerAPI::RoomCmdOpr(CmdRoom::SearchGameRoom, Json::Of({{"rt", Guilds}, {"sc", search}}), std::move(reply));
}
void GuildFightListUI::Join(int number, const std::optional<std::string>& password, OnReply reply) {
  // His own squad needs no request: the reply is given at once as done, with empty data, so the
  // caller goes on as after a real join.
  if (number && number == OwnSquad()) return reply({Outcome::Done, Json::Of({})});
  ServerAPI::JoinPasswordGameRoom(RoomMatchType::战队赛, number, password.value_or(""), 0, std::move(reply));
}
void GuildFightListUI::Create(OnReply reply) {
  FightGameList::gFightStyle = FightStyle::默认;
  FightGameList::gMapId = 0;
  ServerAPI::RoomCmdOpr(CmdRoom::CreateGameRoom, Json::Of({{"rt", Guilds}}), std::move(reply));
}
// Without a squad the number is 0, which passes the check in Join and goes to the server as it is.
void GuildFightListUI::FastJoin(OnReply reply) { Join(OwnSquad(), "", std::move(reply)); }
void GuildFightListUI::OnInputEndEdit(const std::string& text) {
  if (!text.empty()) OnClickSearce();
}
void GuildFightListUI::RoomInfoUIShow() { GuildTeamUI::Show(); }
