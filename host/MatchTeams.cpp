// The older way to a match, beside Teams.cpp: a team is a room with one side, and the match that it finds brings the
// other one. Its fight begins when the room's owner asks for it.
#include "data/CmdRoom.h"
#include "host/Camp.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Subject.h"
#include "host/Written.h"

namespace host {

namespace {

enum Operation { Start = 8, Cancel = 14, Create = 21, Join, Leave, GetReady };
constexpr int RoomPush = 12, Matched = 2;

// Null also for a room that is no team of this kind. Once MatchFound has turned a team into a
// found match, this gives null for it too, so the operations below no longer touch it.
Room* TeamOf(Game& game, int role) {
  Room* const room = game.rooms.Of(role);
  return room && room->match == Room::Match::Team ? room : nullptr;
}

void TellAll(Game& game, const Room& room) { game.rooms.ToRoom(room, game.rooms.Text(room, 0)); }

// Runs from the timer that Match has set, so it looks the room up by number again: by then it may
// be gone, cancelled or matched already.
void MatchFound(Game& game, int number) {
  Room* const room = game.rooms.Find(number);
  if (!room || room->match != Room::Match::Team || !room->matching) return;
  // Rivals lists teams of the same style whether they search or not. The first one that searches
  // is taken whole, and the loop ends there, as its room may be gone with its last person.
  for (Room* const rival : game.rooms.Rivals(*room)) {
    if (!rival->matching) continue;
    // A copy, because Leave changes the rival's own list during the loop.
    std::vector<Seat> seats = rival->seats;
    std::ranges::sort(seats, {}, &Seat::gid);  // the last person takes his old room along
    for (const Seat& seat : seats) {
      game.rooms.Leave(*rival, seat.gid);
      // Sides are told apart by loc % 2, so an even loc moves to the other side: 2 becomes 3.
      room->seats.push_back({seat.gid, seat.loc + 1, true});
    }
    break;
  }
  room->match = Room::Match::Found;
  room->matching = false;
  room->map = AnyMap(room->style);
  while (room->FreeSeat()) Rooms::AddRobot(*room);
  for (Seat& seat : room->seats) seat.ready = true;
  // Gather tells everybody, and begins the fight itself after a while if the owner's client has
  // not.
  game.rooms.Gather(*room);
}

// Somebody who sits here already only gets the room's text and the reply again. Others give up
// their old team and room before they get a seat. The owner's is ready from the start; the rest
// have to report.
void Enter(Game& game, Link& link, Room& team) {
  const int role = link.player->id;
  if (!team.SeatOf(role)) {
    game.teams.Leave(role);
    game.rooms.Kick(role);
    team.seats.push_back({role, team.FreeSeat(), team.owner == role});
  }
  TellAll(game, team);
  link.Reply(Json::Of({{"succ", 1}, {"mtp", team.style}}));
}

void CreateTeam(Game& game, Link& link, int style) {
  constexpr int Styles[] = {1, 2, 3, 4, 8, 1102};  // of the usual kinds, and those that days can bring
  const int role = link.player->id, map = FirstMap(style);
  if (!map || !std::ranges::count(Styles, style)) return link.Refuse("该模式暂未开放");
  Enter(game, link,
        game.rooms.Make({.owner = role,
                         .style = style,
                         .map = map,
                         .kind = Matched,
                         .match = Room::Match::Team,
                         .name = link.player->info["name"].String() + "的队伍"}));
}

void JoinTeam(Game& game, Link& link, int number) {
  Room* const team = game.rooms.Find(number);
  if (!team || team->match != Room::Match::Team || !game.teams.IsInvited(link.player->id, number))
    return link.Refuse("队伍不存在");
  // A newcomer sits down unready, which would undo the check that Match made before the search.
  if (team->matching) return link.Refuse("队伍正在匹配");
  if (AreFoes(CampOf(game, team->owner), CampOf(game, link.player->id)))
    return link.Refuse("对方属于对立阵营，活动期间无法组队");
  if (!team->FreeSeat() && !team->SeatOf(link.player->id)) return link.Refuse("队伍已满");
  Enter(game, link, *team);
}

void LeaveTeam(Game& game, Link& link, Room& team) {
  // The number is kept because the room can vanish with its last person, so team must not be used
  // after Leave.
  const int role = link.player->id, number = team.number;
  team.matching = false;
  link.Done();
  link.Push(RoomPush, Json::Of({{"tp", CmdRoom::LeaveGameRoom}, {"gid", role}}));
  game.rooms.Leave(team, role);
  if (const Room* const left = game.rooms.Find(number)) TellAll(game, *left);
}

// Who could find each other has a moment more.
void Match(Game& game, Link& link, Room& team) {
  constexpr double SecondsToMatch = 4, SecondsToMeet = 8;
  if (team.owner != link.player->id) return link.Refuse("您不是队长");
  if (!std::ranges::all_of(team.seats, &Seat::ready)) return link.Refuse("有人没有准备，不能开始游戏");
  // The exchange keeps a second request during a search from setting a second timer. The wait is 8
  // seconds if another team of this style exists, searching or not, else 4.
  if (!std::exchange(team.matching, true))
    game.host.After(game.rooms.Rivals(team).empty() ? SecondsToMatch : SecondsToMeet,
                    [&game, number = team.number] { MatchFound(game, number); });
  link.Done();
  TellAll(game, team);
}

const Answer operations("OprMarryInfo", [](Game& game, Link& link, const Json& request) {
  const int operation = request["opr"].Int();
  if (operation == Create) return CreateTeam(game, link, request["mtp"].Int());
  if (operation == Join) return JoinTeam(game, link, request["grid"].Int());
  Room* const team = TeamOf(game, link.player->id);
  // His client may still show a team of an earlier run.
  if (!team) return operation == Leave || operation == Cancel ? link.Done() : link.Refuse("您不在队伍中");
  switch (operation) {
    case Start:
      return Match(game, link, *team);
    case Leave:
      return LeaveTeam(game, link, *team);
    case Cancel:
      team->matching = false;
      break;
    case GetReady:  // or not any more: the request tells how he was
      // The owner stays ready as Enter seated him, and nobody can back out during a search. A tp
      // of 1 says that he was ready, so now he is not; 0 makes him ready.
      if (!team->matching && team->owner != link.player->id)
        team->SeatOf(link.player->id)->ready = request["tp"].Int() != 1;
      break;
    default:
      return link.Refuse("您不在队伍中");
  }
  link.Done();
  TellAll(game, *team);
});

const Answer name("ModifyGameRoom", [](Game& game, Link& link, const Json& request) {
  constexpr size_t Longest = 20;
  constexpr int Mode = 3;  // of a room for brawls or squads
  if (request["tp"].Int() == Mode)
    return game.rooms.Handle(link, Json::Of({{"tp", CmdRoom::ChangeRoomInfo}, {"model", request["model"]}}));
  Room* const team = TeamOf(game, link.player->id);
  if (!team) return game.rooms.Handle(link, Json::Of({{"tp", CmdRoom::ChangeRoomInfo}, {"roomName", request["name"]}}));
  const auto name = Written(request["name"], Longest);
  if (team->owner != link.player->id) return link.Refuse("您不是队长");
  if (name && !name->empty()) team->name = *name;
  TellAll(game, *team);  // his field shows what counts
  link.Done();
});

}  // namespace

// The pointers lead to the rooms themselves, so they hold only until such a room is removed.
// Whether a team is searching is left for the caller to check.
std::vector<Room*> Rooms::Rivals(const Room& team) {
  std::vector<Room*> rivals;
  for (auto& [number, room] : rooms)
    if (&room != &team && room.match == Room::Match::Team && room.style == team.style) rivals.push_back(&room);
  return rivals;
}

}  // namespace host
