// The ways into rooms: the list, by number, by invitation, and to look on.
#include "data/CmdRoom.h"
#include "data/GameCache.h"
#include "data/MapRows.h"
#include "engine/base/text.h"
#include "host/FightServer.h"
#include "host/Game.h"
#include "host/GuildBook.h"
#include "host/Link.h"
#include "host/Neighbours.h"
#include "host/Subject.h"

namespace host {

static const Answer watch("LookGameRoom", [](Game& game, Link& link, const Json& request) {
  game.rooms.Watch(link, request["grid"].Int());
});

// Neighbours fight in rooms of their own: nobody can enter, but it is good to know that others play.
void Rooms::List(Link& link, const Json& request) const {
  constexpr int Fights = 2, FightSeconds = 180;
  const bool squads = request["rt"].Int() == Squads;
  const std::string search = request["sc"].String();
  Json list = Json::List({});
  GuildBook guilds(game);
  // Gives the name of the role's guild, or others when he has none. An owner without a guild is so
  // shown under the name of the room.
  const auto guildOf = [&guilds](int role, const std::string& others = {}) {
    const Guild* const guild = guilds.Of(role);
    return guild ? guild->name : others;
  };
  const auto add = [&](int number, const std::string& name, int people, int most, const Room& room, int state, int time,
                       int rival = 0) {
    // Name and number are searched as one text, so either of them finds the room.
    if (!Contains(name + std::to_string(number), search)) return;
    list.Add(Json::Of({{"roomNum", number},
                       {"grid", number},
                       {"num", people},
                       {"maxnum", most},
                       {"map", room.map},
                       {"rnm", name},
                       {"lgm", guildOf(room.owner, name)},
                       {"rgm", guildOf(rival)},
                       {"isPw", room.password.empty() ? "" : "1"},
                       {"rst", state},
                       {"rmd", room.style},
                       {"time", time},
                       {"watch", room.CanBeWatched() ? 1 : 0}}));
  };
  for (const auto& [number, open] : rooms)
    if (open.kind == (squads ? Squads : Custom))
      add(number, open.name, static_cast<int>(open.seats.size()), open.Places(), open, open.fighting ? Fights : 0, 0);
  // Squads are of guilds, and no guild fights itself.
  const auto next = [squads](int64_t place, int besides) -> const Person& {
    const std::span<const Person> people = Neighbours();
    // The place is taken round the list, so it may grow with the clock past the number of
    // neighbours.
    const auto at = [&](int64_t i) -> const Person& { return people[static_cast<size_t>(i) % people.size()]; };
    while (squads && (at(place).guild == 0 || at(place).guild == besides)) ++place;
    return at(place);
  };
  const int64_t now = Now() / 1000;
  for (int i = 0; i < 3; ++i) {
    // These fights are worked out from the clock and stored nowhere, yet they run on and end from
    // one call to the next. The three are 70 seconds apart, so they don't end together. At 1000
    // seconds they are in fights 5, 5 and 6, with 80, 10 and 120 seconds left.
    const int64_t since = now + 70 * i, fight = since / FightSeconds;
    const Person& person = next(fight * 3 + i, 0);
    // Made only to be shown and never put into rooms. It isn't marked as fighting or served, so
    // CanBeWatched says no to it.
    Room theirs{.owner = person.id};
    if (i == 2 && !squads) {
      theirs.style = static_cast<int>(FightStyle::限时击败);
      theirs.map = FirstMap(theirs.style);
    }
    // The number follows from the fight and stays the same while that lasts, between 9000 and
    // 9899. In the example above the three are 9015, 9016 and 9020.
    add(9000 + static_cast<int>((fight * 3 + i) % 900), person.name + (squads ? "的小队" : "的房间"), theirs.Places(),
        theirs.Places(), theirs, Fights, FightSeconds - static_cast<int>(since % FightSeconds),
        next(fight * 3 + i + 1, person.guild).id);
  }
  link.Reply(Json::Of({{"succ", 1}, {"list", list}}));
}

// Number 0 means any room: when there is none, he gets one of his own.
void Rooms::Enter(Link& link, const Json& request, bool any) {
  const int role = link.player->id, wanted = any ? 0 : request["grid"].Int();
  const int kind = request["rt"].Int() == Squads ? Squads : Custom;
  Room* const before = Of(role);
  // A room for anyone needs a free seat or a robot that can give up its own; fewer people than
  // seats means there is one. His own room is left out, or he might be sent back to where he is.
  const auto isOpen = [&](const Room& room) {
    return room.kind == kind && !room.fighting && room.password.empty() && &room != before &&
           (room.FreeSeat() || room.People() < static_cast<int>(room.seats.size()));
  };
  const auto found = std::ranges::find_if(rooms, [&](const auto& entry) {
    // A room asked for by number is found even when it fights or has a password, so that the
    // refusals below can say what is wrong.
    return wanted ? entry.first == wanted && entry.second.kind == kind : isOpen(entry.second);
  });
  if (found == rooms.end())
    return wanted ? link.Refuse("房间不存在") : Handle(link, Json::Of({{"tp", CmdRoom::CreateGameRoom}, {"rt", kind}}));
  Room& target = found->second;
  if (target.fighting) return link.Refuse("此房间已经开始战斗，请耐心等待！");
  // A password is passed over when everybody was called in or he was invited; otherwise it has to
  // match.
  if (!target.password.empty() && !target.called && target.password != request["pw"].String() &&
      !game.teams.IsInvited(role, target.number))
    return link.Refuse("密码错误");
  // This has to come before a seat is looked for: he would leave and sit down again, or a robot
  // would go for nothing.
  if (before == &target) {  // his client doesn't know
    link.Push(12, Text(target, CmdRoom::JoinGameRoom));
    return link.Done();
  }
  // Robots make room for people.
  const auto robot = std::ranges::find_if(target.seats, [](const Seat& seat) { return seat.gid < 0; });
  if (!target.FreeSeat() && robot != target.seats.end()) Leave(target, robot->gid);
  const int loc = target.FreeSeat();
  if (!loc) return link.Refuse("房间已满");
  // He leaves the old room only when a seat in the new one is certain, so a refusal leaves him
  // where he was.
  if (before) Leave(*before, role);
  target.seats.push_back({role, loc, false});
  ToRoom(target, Text(target, CmdRoom::JoinGameRoom));
  link.Done();
}

void Rooms::TakeSeat(int number, int neighbour) {
  const auto found = rooms.find(number);
  // Nobody waits for an answer here, so a room that is gone or fighting, or a neighbour who sits
  // somewhere already, just ends it.
  if (found == rooms.end() || found->second.fighting || Of(neighbour)) return;
  Room& room = found->second;
  // Only plain robots give way; a seat held for another neighbour stays.
  const auto robot =
      std::ranges::find_if(room.seats, [](const Seat& seat) { return seat.gid < 0 && !IsSeatOfNeighbour(seat.gid); });
  if (!room.FreeSeat() && robot != room.seats.end()) Leave(room, robot->gid);
  const int loc = room.FreeSeat();
  if (!loc) return;
  // He sits down ready, unlike a player who enters, who is not ready at first.
  room.seats.push_back({neighbour, loc, true});
  ToRoom(room, Text(room, 0));
}

void Rooms::Watch(Link& link, int number) {
  const int role = link.player->id;
  const auto room = rooms.find(number);
  if (room == rooms.end() || !room->second.CanBeWatched()) return link.Refuse("此房间不能观战");
  // Who looks on can't keep a seat elsewhere. Leaving may remove the very room that was found, so
  // it must not be used again until the number has been looked up once more.
  if (Room* const own = Of(role)) Leave(*own, role);
  // It may have been that one, with nobody else in it.
  if (!rooms.contains(number) || !game.host.fights->Watch(role, number)) return link.Refuse("此房间不能观战");
  link.Done();
  link.player->lastResult = number;
  link.player->settlement = {};
  // The fight is running already, so he is sent its start now, marked as one who watches.
  Json start = StartText(room->second);
  start.Set("watch", 1);
  link.Push(12, start);
}

}  // namespace host
