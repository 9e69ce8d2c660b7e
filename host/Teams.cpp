#include "host/Teams.h"

#include "host/Game.h"
#include "host/Link.h"
#include "host/Subject.h"

namespace host {

static const Answer answer(29, [](Game& game, Link& link, const Json& request) { game.teams.Handle(link, request); });

Team* Teams::Of(int role) {
  for (auto& [id, team] : teams)
    if (std::ranges::count(team.members, role)) return &team;
  return nullptr;
}

void Teams::Handle(Link& link, const Json& request) {
  enum { Create = 1, Join, LeaveTeam, Start, Stop, Ready, Dissolved = 15 };
  constexpr int Matching = 5;
  const int role = link.player->id, tp = request["tp"].Int();
  Team* team = Of(role);
  const auto tell = [&](const Team& of, const Json& push) {
    for (const int member : of.members)
      if (Link* const other = game.host.LinkOf(member)) other->Push(30, push);
  };
  if (tp == Create) {
    if (team) teams.erase(team->id);
    Team& made = teams[next];
    made = {next++, role, request["model"].Int(11), request["ttp"].Int(2), 0, {role}};
    link.Done();
    Json user = game.rooms.SeatText({role, 1, true});
    return link.Push(30, Json::Of({{"tp", Create},
                                   {"ttp", made.kind},
                                   {"tid", made.id},
                                   {"state", 0},
                                   {"tm", made.mode},
                                   {"toid", role},
                                   {"roomName", link.player->info["name"]},
                                   {"isPw", ""},
                                   {"mstate", 0},
                                   {"users", Json::List({user})}}));
  }
  if (!team) return link.Refuse("您不在队伍中");
  if (tp == Start) {
    team->state = Matching;
    link.Done();
    tell(*team, Json::Of({{"tp", Start}, {"state", Matching}}));
    return game.host.After(1.5, [this, id = team->id] { MatchFound(id); });
  }
  link.Done();
  if (tp == Stop) {
    team->state = 0;
    tell(*team, Json::Of({{"state", 0}}));
  } else if (tp == LeaveTeam) {
    link.Push(30, Json::Of({{"tp", Dissolved}}));
    std::erase(team->members, role);
    if (team->members.empty()) teams.erase(team->id);
  }
}

// Robots take the seats that players leave free.
void Teams::MatchFound(int teamId) {
  constexpr int Matched = 2;
  const auto found = teams.find(teamId);
  if (found == teams.end() || found->second.state == 0) return;
  Rooms& rooms = game.rooms;
  Room& room = rooms.Make({.owner = found->second.owner, .kind = Matched, .name = "匹配赛"});
  for (const int member : found->second.members) room.seats.push_back({member, Rooms::FreeSeat(room), true});
  while (Rooms::FreeSeat(room)) Rooms::AddRobot(room);
  for (Seat& seat : room.seats) seat.ready = true;
  found->second.state = 0;
  rooms.StartFight(room);
}

}  // namespace host
