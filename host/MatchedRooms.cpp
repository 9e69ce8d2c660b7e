// Rooms in which found matches gather: the client of the owner starts the fight when its clock has run out.
#include "data/CmdRoom.h"
#include "data/GameCache.h"
#include "data/MapRows.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Subject.h"

namespace host {

namespace {

// The room that he may start; else he hears why not. Teams and squads find their opponents first.
Room* OwnRoom(Game& game, Link& link) {
  Room* const room = game.rooms.Of(link.player->id);
  const bool isWhole = room && room->match != Room::Match::Team && room->kind != Squads;
  if (isWhole && room->owner == link.player->id && !room->fighting) return room;
  link.Refuse(!isWhole ? "您不在房间中" : room->fighting ? "此房间已经开始战斗，请耐心等待！" : "您不是房主");
  return nullptr;
}

// Who has come with friends is in a team with them after the fight. Everybody is alone after a brawl.
void KeepTogether(Game& game, const Room& room) {
  if (IsBrawl(room.style)) return;
  for (const int side : {1, 0}) {
    std::vector<int> friends;
    for (const Seat& seat : room.seats)
      if (seat.gid > 0 && seat.loc % 2 == side) friends.push_back(seat.gid);
    if (friends.size() > 1) game.teams.Unite(friends, room.style);
  }
}

// Robots stand in for whoever has left a found match.
void Begin(Game& game, Room& room) {
  if (room.match == Room::Match::Found) KeepTogether(game, room);
  while (room.match == Room::Match::Found && room.FreeSeat()) Rooms::AddRobot(room);
  game.rooms.StartFight(room);
}

void Look(Game& game, Link& link, bool looks) {
  const Room* const squad = game.rooms.Of(link.player->id);
  if (!squad || squad->kind != Squads) return link.Refuse("您不在房间中");
  link.Done();
  if (!squad->fighting && squad->matching != looks) game.rooms.Handle(link, Json::Of({{"tp", CmdRoom::StartFight}}));
}

// The request tells how somebody was; the owner asks whether he may start, a squad's whether it looks for opponents.
const Answer ready("ReadyBeginGame", [](Game& game, Link& link, const Json& request) {
  enum { WasNot, WasReady, Starts, Looks = 10 };
  const int tp = request["tp"].Int();
  if (request["rt"].Int() == Squads) return Look(game, link, tp == Looks);
  if (tp == Starts && !OwnRoom(game, link)) return;
  link.Done();
  if (tp != Starts)
    game.rooms.Handle(link, Json::Of({{"tp", CmdRoom::ReadyBeginGame}, {"ready", tp == WasNot ? 1 : 0}}));
});

// "start:role,role": everybody hears of it with the fight.
const Answer begin("d", [](Game& game, Link& link, const Json& request) {
  if (!request["info"].String().starts_with("start")) return;
  if (Room* const room = OwnRoom(game, link)) Begin(game, *room);
});

// The same as in other rooms, by name.
template <int Command>
void Handle(Game& game, Link& link, const Json& request) {
  game.rooms.Handle(link, Json::Of({{"tp", Command}, {"loc", request["loc"]}, {"koid", request["koid"]}}));
}
const Answer place("ChangeGroup", Handle<CmdRoom::ChangeCamp>), kick("KickoutGameRoom", Handle<CmdRoom::KickGameRoom>),
    robots("AddRobot", Handle<CmdRoom::AddRobot>), readyRobots("ChangeRobotState", Handle<CmdRoom::ChangeRobotState>),
    setRobots("SetRobotState", Handle<CmdRoom::ChangeRobotState>);

}  // namespace

void Rooms::Gather(Room& room) {
  const auto isOther = [&room](const GameMap& map) {
    return map.Type == room.style && map.MapSID > 0 && map.ID != room.map;
  };
  const auto other = std::ranges::find_if(GameCache::Map, isOther);
  room.otherMap = other == GameCache::Map.end() ? room.map : other->ID;
  ToRoom(room, Text(room, 0));
  // The owner's client may be gone.
  constexpr double Longest = 30;
  game.host.After(Longest, [this, number = room.number] {
    Room* const late = Find(number);
    if (late && !late->fighting) Begin(game, *late);
  });
}

}  // namespace host
