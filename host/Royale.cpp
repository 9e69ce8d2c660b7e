#include "host/Royale.h"

#include <algorithm>

#include "engine/base/random.h"
#include "engine/base/text.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Neighbours.h"
#include "host/Purse.h"
#include "host/Subject.h"

namespace host {

namespace {

constexpr int Style = RoyaleStyle, Kind = 7;  // of fights, of rooms
constexpr int Maps[] = {2402, 2403, 2404, 2406, 2408, 2410};
constexpr int Plans = 3;  // of the zone, and of what lies about

// No guide leads there.
const LoginPart function([](Game&, const Player&, Json& reply) {
  Json info = reply["info"];
  reply.Set("info", info.Set("func", info["func"].String() + ",27"));
});

// Where a captain wants to land, and where a team meets: as he said it, to his team.
void Mark(Game& game, Link& link, const Json& request) {
  const int role = link.player->id;
  Room* const room = game.rooms.Of(role);
  if (!room || room->style != Style) return link.Refuse("您不在房间中");
  Json seat = game.rooms.SeatText(*room->SeatOf(role));
  seat.Set("tag", request["pw"]);
  link.Done();
  game.rooms.ToRoom(*room, Json::Of({{"tp", request["tp"]}, {"users", Json::List({seat})}}));
}
const Answer jump(11, 23, Mark), meet(11, 24, Mark), dontJump(11, 25, Mark), dontMeet(11, 26, Mark);

// A result comes once for each fight; who asks again has it already, or gets the first one late.
const Answer result(34, 16, [](Game& game, Link& link, const Json& request) {
  constexpr int Settlement = 11, Gold = 100, GoldForKill = 20, Experience = 60;
  constexpr int GoldForPlace[] = {200, 80, 80};
  Player& player = *link.player;
  Room* const room = game.rooms.Of(player.id);
  if (!room || room->style != Style) return link.Done();
  const int place = std::clamp(request["rank"].Int(1), 1, static_cast<int>(room->seats.size()));
  const std::string deeds = request["info"].String();
  FightReport report{.style = Style, .map = room->map, .won = place == 1, .rank = place, .sideRank = 1};
  for (const std::string_view entry : Split(deeds, ";"))
    if (const auto told = Split(entry, ","); told.size() > 2 && ToInt(told[0]) == player.id)
      report.kills = std::clamp(ToInt(told[1]), 0, static_cast<int>(room->seats.size()) - 1);
  Purse purse(game, player);
  const int gold = Gold + GoldForKill * report.kills +
                   (place <= static_cast<int>(std::size(GoldForPlace)) ? GoldForPlace[place - 1] : 0);
  purse.Give(1, gold);
  purse.Experience(Experience);
  AfterFight::Tell(purse, report);
  purse.Push(
      12, Json::Of({{"tp", Settlement}, {"usersInfo", deeds}, {"teamRank", place}, {"rewards", Format("1,{}", gold)}}));
  purse.Keep();
  link.Done();
  game.rooms.Leave(*room, player.id);
});

}  // namespace

const char* CantStartRoyale(const Team& team) {
  const auto people = std::ranges::count_if(team.members, [](int role) { return role > 0; });
  return people > 1 ? "大逃杀目前只能和电脑队友一起玩" : nullptr;
}

// Neighbours fill the teams: twelve who fight alone, or four of four.
void StartRoyale(Game& game, Team& team) {
  constexpr int Solo = 1, FightStarts = 9, Runs = 2;
  const int size = team.kind == Solo ? 1 : 4, fighters = team.kind == Solo ? 12 : 16;
  Room& room = game.rooms.Make({.owner = team.owner,
                                .style = Style,
                                .map = Maps[Random::Range(0, static_cast<int>(std::size(Maps)))],
                                .kind = Kind,
                                .fighting = true,
                                .name = "大逃杀"});
  const auto add = [&room](int gid) { room.seats.push_back({gid, static_cast<int>(room.seats.size()) + 1, true}); };
  std::ranges::for_each(team.members, add);
  for (const Person& person : Neighbours())
    if (const int gid = SeatOfNeighbour(person.id);
        static_cast<int>(room.seats.size()) < fighters && !std::ranges::count(team.members, gid))
      add(gid);
  Json push = game.rooms.Text(room, FightStarts), users = Json::List({});
  for (Json user : push["users"]) {
    const int place = user["loc"].Int() - 1;
    users.Add(user.Set("tno", place / size + 1).Set("captain", place % size ? 0 : 1));
  }
  push.Set("state", Runs).Set("users", users);
  push.Set("dtsPlan", Random::Range(1, Plans + 1)).Set("dtsItemPlan", Random::Range(1, Plans + 1));
  team.state = 0;
  game.rooms.ToRoom(room, push);
}

}  // namespace host
