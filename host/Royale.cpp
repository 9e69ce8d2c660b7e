/*
 * Leads a royale fight from the teams to the pay. StartRoyale fills a room to 32 seats and shows
 * the island; after 20 seconds GoToBattle clears gathers and sends the start text to those who are
 * there. Later a client tells its own result, is paid for it once, and its player leaves the room.
 * The loaded set ties the steps together: ShowIsland puts people in, and GoToBattle takes along
 * only who is in it and has a link.
 */
#include "host/Royale.h"

#include <algorithm>
#include <set>

#include "data/CmdRoom.h"
#include "data/DTSRoomInfo.h"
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
constexpr int Plans = 3;  // of the zone, and of what lies about
constexpr size_t Fighters = 32;
constexpr int IslandPush = 33;
constexpr double SecondsOnIsland = 20;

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
  const int tp = request["tp"].Int(), team = room->TeamOf(seat["loc"].Int());
  for (const Seat& other : room->seats)
    if (tp == CmdRoom::tagMap || tp == CmdRoom::tagFightMap || room->TeamOf(other.loc) == team)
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
  // What he began serves as the receipt. Forget removes it after the pay, so a second request ends
  // here and gets the stored settlement, known by its teamRank, once more.
  if (begun.style != Style || !begun.HasLasted(game)) {
    if (player.settlement.Has("teamRank")) link.Push(12, player.settlement);
    return link.Done();
  }
  // Held within 1 and 32, so that place - 1 can't fall below 0 as an index.
  const int place = std::clamp(request["rank"].Int(1), 1, static_cast<int>(Fighters));
  const std::string deeds = request["info"].String();
  FightReport report{.style = Style, .map = begun.map, .won = place == 1};
  // Entries look like "7,3,0;9,1,1", with id and kills in front. Only his own counts, if it has
  // three fields or more, and kills end at 31, the number of the other fighters.
  for (const std::string_view entry : Split(deeds, ";"))
    if (const auto told = Split(entry, ","); told.size() > 2 && ToInt(told[0]) == player.id)
      report.kills = std::clamp(ToInt(told[1]), 0, static_cast<int>(Fighters) - 1);
  Purse purse(game, player);
  const CardBonus cards = UseCards(purse, report);
  // Second place with 3 kills earns 100 + 60 + 80 = 240; from the fourth place on, the place adds
  // nothing. Cards with 33 percent make it 240 * 133 / 100 = 319, rounded down.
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
  // Comes last, as Kick goes through Rooms::Leave, which erases the room with its last human.
  game.rooms.Kick(player.id);
});

}  // namespace

// The room with its teams and plans. The first one of each team who is there leads it.
static Json Text(Game& game, const Room& room, int tp) {
  Json text = game.rooms.Text(room, tp), users = Json::List({});
  std::set<int> led;
  for (Json user : text["users"]) {
    const int team = room.TeamOf(user["loc"].Int());
    // The insert succeeds only for a team's first seat, so four in a team get 1, 0, 0, 0. Once the
    // first has left, the next text names another.
    users.Add(user.Set("tno", team).Set("captain", led.insert(team).second ? 1 : 0));
  }
  return text.Set("tp", tp).Set("users", users).Set("dtsPlan", room.royale.zone).Set("dtsItemPlan", room.royale.things);
}

static void Tell(Game& game, const Room& room, DTSRoomOprType what, Json more) {
  more.Set("tp", static_cast<int>(what));
  for (const Seat& seat : room.seats) game.Push(seat.gid, IslandPush, more);
}

void ShowIsland(Game& game, Room& room, int role, bool comesBack) {
  // Without this mark GoToBattle would leave him behind.
  room.loaded.insert(role);
  constexpr int Waits = 1;
  const Json text = Text(game, room, 0);
  Json users = Json::List({});
  for (Json user : text["users"]) users.Add(user.Set("tid", user["tno"]));
  const auto what = comesBack ? DTSRoomOprType::重新连接 : DTSRoomOprType::加入大逃杀房间;
  game.Push(role, 12, text);
  // The island follows the room's own text as a second push. served has to be settled before, or
  // the address goes out empty.
  game.Push(role, IslandPush,
            Json::Of({{"tp", static_cast<int>(what)},
                      {"dtsrid", room.number},
                      {"state", Waits},
                      {"users", users},
                      {"serverIpPort", room.served ? game.host.fights->Address() : ""}}));
}

void LeaveIsland(Game& game, const Room& room, int role) {
  Tell(game, room, DTSRoomOprType::离开大逃杀队伍, Json::Of({{"gid", role}}));
}

// All who are there go together. Where nobody is just now, the island waits for who comes back.
static void GoToBattle(Game& game, int number) {
  constexpr int Runs = 2;
  Room* const room = game.rooms.Find(number);
  if (!room || !room->gathers) return;
  std::vector<int> there;
  for (const Seat& seat : room->seats)
    if (room->loaded.contains(seat.gid) && game.host.LinkOf(seat.gid)) there.push_back(seat.gid);
  // Tries again after another 20 seconds, until somebody is there or the room is gone.
  if (there.empty()) return game.host.After(SecondsOnIsland, [&game, number] { GoToBattle(game, number); });
  // Both flags change before the start text is made: while gathers holds, StateOf would tell 6
  // instead of 2. fighting has been set since StartRoyale.
  room->gathers = false;
  room->running = true;
  Begun::For(game, *room);
  if (room->served) game.host.fights->Begin(*room);
  // Kept in the room for Rooms::StartText, which would otherwise make a text without teams,
  // captains and plans, also for those who come back later.
  room->start = Text(game, *room, CmdRoom::StartFight);
  Tell(game, *room, DTSRoomOprType::开始战斗, Json::Of({{"state", Runs}}));
  // Who is still on his way to the island learns it by this. Who began his client anew is asked whether he comes.
  for (const int role : there) game.Push(role, 12, game.rooms.StartText(*room));
}

// Neighbours fill the teams, and robots what is left. Who is alone with them fights on his own device.
void StartRoyale(Game& game, const std::vector<Team*>& teams) {
  constexpr int Solo = 1, Several = 2, TeamSize = 4;
  const size_t size = teams[0]->kind == Solo ? 1 : TeamSize;
  // fighting holds from the start, so that Rooms::Handle lets nobody change the room on the
  // island; gathers tells the island from the battle.
  Room& room = game.rooms.Make({.owner = teams[0]->owner,
                                .style = Style,
                                .map = Maps[Random::Range(0, static_cast<int>(std::size(Maps)))],
                                .kind = Kind,
                                .fighting = true,
                                .gathers = true,
                                .name = "大逃杀",
                                .royale = {.things = Random::Range(1, Plans + 1),
                                           .zone = Random::Range(1, Plans + 1),
                                           .team = static_cast<int>(size)}});
  std::vector<int> neighbours;
  for (const Person& person : Neighbours())
    if (const int gid = SeatOfNeighbour(person.id);
        std::ranges::none_of(teams, [gid](const Team* team) { return std::ranges::count(team->members, gid) > 0; }))
      neighbours.push_back(gid);
  // Seats are appended in order, so the next place is the size plus one. Neighbours are taken from
  // the list's end; once it is empty, robots follow.
  const auto fill = [&](size_t until) {
    while (room.seats.size() < until) {
      const int loc = static_cast<int>(room.seats.size()) + 1;
      if (neighbours.empty()) {
        Rooms::AddRobot(room, loc);
        continue;
      }
      room.seats.push_back({neighbours.back(), loc, true});
      neighbours.pop_back();
    }
  };
  for (Team* const team : teams) {
    for (const int member : team->members)
      room.seats.push_back({member, static_cast<int>(room.seats.size()) + 1, true});
    // Rounds up to whole teams, so that the next one starts on a fresh four: 3 members give (3 +
    // 3) / 4 * 4 = 4, one more; a second team of 2 sits on 5 and 6 and is filled to 8. Size 1 adds
    // nobody.
    fill((room.seats.size() + size - 1) / size * size);
    team->state = 0;
  }
  fill(Fighters);
  // Settled once all are seated, but before ShowIsland, which sends the address by it.
  room.served = room.People() >= Several;
  if (room.served) game.host.fights->Begin(room);
  for (const Seat& seat : room.seats)
    if (seat.gid > 0) ShowIsland(game, room, seat.gid, false);
  game.host.After(SecondsOnIsland, [&game, number = room.number] { GoToBattle(game, number); });
}

}  // namespace host
