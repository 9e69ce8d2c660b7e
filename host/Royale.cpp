#include "host/Royale.h"

#include <algorithm>

#include "data/CmdRoom.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "host/FightServer.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Neighbours.h"
#include "host/Purse.h"
#include "host/Settlement.h"
#include "host/Subject.h"

namespace host {

namespace {

constexpr int Style = RoyaleStyle, Kind = 7;  // of fights, of rooms
constexpr int Maps[] = {2402, 2403, 2404, 2406, 2408, 2410};
constexpr int Plans = 3;                                             // of the zone, and of what lies about
constexpr size_t Alone = FightersAlone, InTeams = 16, TeamSize = 4;  // fighters

// No guide leads there.
const LoginPart function([](Game&, const Player&, Json& reply) {
  Json info = reply["info"];
  reply.Set("info", info.Set("func", info["func"].String() + ",27"));
});

// Where a captain wants to land, all may know; where a team meets, only its own.
void Mark(Game& game, Link& link, const Json& request) {
  const int role = link.player->id;
  Room* const room = game.rooms.Of(role);
  if (!room || room->style != Style) return link.Refuse("您不在房间中");
  Json seat = game.rooms.SeatText(*room->SeatOf(role));
  seat.Set("tag", request["pw"]);
  link.Done();
  const int tp = request["tp"].Int(), team = TeamOf(room->seats.size(), seat["loc"].Int());
  for (const Seat& other : room->seats)
    if (tp == CmdRoom::tagMap || tp == CmdRoom::tagFightMap || TeamOf(room->seats.size(), other.loc) == team)
      game.Push(other.gid, 12, Json::Of({{"tp", tp}, {"users", Json::List({seat})}}));
}
const Answer jump(11, CmdRoom::tagMap, Mark), dontJump(11, CmdRoom::untagMap, Mark),
    meet(11, CmdRoom::tagFightMap, Mark), dontMeet(11, CmdRoom::untagFightMap, Mark);

// Pays once for each fight; who asks again didn't hear of it.
const Answer result(34, 16, [](Game& game, Link& link, const Json& request) {
  constexpr int Settlement = 11, Gold = 100, GoldForKill = 20, Experience = 60;
  constexpr int GoldForPlace[] = {200, 80, 80};
  Player& player = *link.player;
  const Begun begun = Begun::Of(player);
  if (begun.style != Style || !begun.HasLasted(game)) {
    if (player.settlement.Has("teamRank")) link.Push(12, player.settlement);
    return link.Done();
  }
  const int place = std::clamp(request["rank"].Int(1), 1, static_cast<int>(InTeams));
  const std::string deeds = request["info"].String();
  FightReport report{.style = Style, .map = begun.map, .won = place == 1, .rank = place, .sideRank = 1};
  for (const std::string_view entry : Split(deeds, ";"))
    if (const auto told = Split(entry, ","); told.size() > 2 && ToInt(told[0]) == player.id)
      report.kills = std::clamp(ToInt(told[1]), 0, static_cast<int>(InTeams) - 1);
  Purse purse(game, player);
  const CardBonus cards = UseCards(purse, report);
  const int earned = Gold + GoldForKill * report.kills +
                     (place <= static_cast<int>(std::size(GoldForPlace)) ? GoldForPlace[place - 1] : 0);
  const int gold = earned * (100 + cards.gold) / 100;
  purse.Give(1, gold);
  const int experience = Experience * (100 + cards.experience) / 100;
  purse.Experience(experience);
  AfterFight::Tell(purse, report);
  player.settlement = Json::Of({{"tp", Settlement},
                                {"usersInfo", deeds},
                                {"teamRank", place},
                                {"rewards", Format("1,{}", gold)},
                                {"exp", experience}});
  purse.Push(12, player.settlement);
  Begun::Forget(player);
  purse.Keep();
  link.Done();
  game.rooms.Kick(player.id);
});

}  // namespace

// Neighbours fill the teams: twelve who fight alone, or four of four. Who is alone with them fights on his own device.
void StartRoyale(Game& game, const std::vector<Team*>& teams) {
  constexpr int Solo = 1, Several = 2, Runs = 2;
  const bool alone = teams[0]->kind == Solo;
  const size_t size = alone ? 1 : TeamSize, fighters = alone ? Alone : InTeams;
  Room& room = game.rooms.Make({.owner = teams[0]->owner,
                                .style = Style,
                                .map = Maps[Random::Range(0, static_cast<int>(std::size(Maps)))],
                                .kind = Kind,
                                .fighting = true,
                                .name = "大逃杀"});
  std::vector<int> neighbours;
  for (const Person& person : Neighbours())
    if (const int gid = SeatOfNeighbour(person.id);
        std::ranges::none_of(teams, [gid](const Team* team) { return std::ranges::count(team->members, gid) > 0; }))
      neighbours.push_back(gid);
  const auto add = [&room](int gid) { room.seats.push_back({gid, static_cast<int>(room.seats.size()) + 1, true}); };
  const auto fill = [&](size_t until) {
    for (; room.seats.size() < until && !neighbours.empty(); neighbours.pop_back()) add(neighbours.back());
  };
  int people = 0;
  for (Team* const team : teams) {
    for (const int member : team->members) {
      add(member);
      people += member > 0;
    }
    fill((room.seats.size() + size - 1) / size * size);
    team->state = 0;
  }
  fill(fighters);
  Begun::For(game, room);
  room.served = people >= Several;
  const int zone = Random::Range(1, Plans + 1), things = Random::Range(1, Plans + 1);
  if (room.served) game.host.fights->Begin(room, things, zone);
  Json push = game.rooms.Text(room, CmdRoom::StartFight), users = Json::List({});
  for (Json user : push["users"]) {
    const int place = user["loc"].Int() - 1, team = static_cast<int>(size);
    users.Add(user.Set("tno", place / team + 1).Set("captain", place % team ? 0 : 1));
  }
  push.Set("users", users).Set("dtsPlan", zone).Set("dtsItemPlan", things);
  if (room.served)
    push.Set("serverIpPort", game.host.fights->Address());
  else
    push.Set("state", Runs);
  room.start = push;
  game.rooms.ToRoom(room, push);
}

}  // namespace host
