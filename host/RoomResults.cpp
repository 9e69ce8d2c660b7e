// How a room's fights end, and who is paid.
#include "data/CmdRoom.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "host/FightServer.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Purse.h"
#include "host/Royale.h"
#include "host/ServedFight.h"
#include "host/Settlement.h"
#include "host/Subject.h"

namespace host {

namespace {

const Answer results(14, [](Game& game, Link& link, const Json& request) { game.rooms.Result(link, request); });

FightReport ReportOf(const Player& player, const Begun& fight, bool won) {
  FightReport report{.style = fight.style, .map = fight.map, .won = won, .people = fight.people};
  for (const auto& [id, held] : player.items)
    if (held.wear && id / 10000 == 1) report.weapon = id;
  return report;
}

}  // namespace

// What somebody's own client tells during a fight, for his achievements.
static void CountOnTheWay(Game& game, Player& player, const Json& request) {
  constexpr int Drowned = 2, Slid = 3, RunOver = 4, BroughtCoins = 5;
  Purse purse(game, player);
  switch (request["tp"].Int()) {
    case Drowned:
      purse.Count("dieWater");
      break;
    case Slid:
      purse.Count("slide");
      break;
    case RunOver:
      purse.Count("modelCarDie", std::to_string(request["model"].Int()));
      break;
    case BroughtCoins: {
      constexpr int MostCoins = 100, ShortestLevel = 10;  // seconds
      const int64_t now = Now() / 1000;
      if (now - player.more["coinsAt"].Long() < ShortestLevel) return;
      player.more.Set("coinsAt", now);
      purse.Give(1, std::clamp(ToInt(request["cnt1"].String()), 0, MostCoins));
      break;
    }
    default:
      return;
  }
  purse.Keep();
}

// Whether somebody is paid for the fight that his client tells of: the one that he began. Those that the fight server
// runs end by themselves, unless these servers started anew meanwhile.
bool Rooms::Pays(const Player& player, const Begun& begun, int fight) {
  if (begun.IsFirst() && fight < 0) return begun.HasLasted(game);
  if (begun.room == 0 || begun.room != fight || !begun.HasLasted(game)) return false;
  const Room* const room = Of(player.id);
  return player.hasBegun ? room && room->number == fight && room->fighting && !room->served : true;
}

void Rooms::Result(Link& link, const Json& request) {
  static constexpr int Fight = 1;
  Player& player = *link.player;
  const int fight = request["grid"].Int();
  if (request["tp"].Int() != Fight) {
    CountOnTheWay(game, player, request);
    return link.Done();
  }
  const std::optional<Rule>& rule = link.rule;
  const int left = ToInt(request["cnt1"].String()), right = ToInt(request["cnt2"].String());
  // The report is id, kills, score, deaths, won, 1, rank, rank on the own side and streaks of nine; the settlement
  // tells id, kills, deaths, score.
  const std::string info = request["info"].String();
  const std::vector<std::string_view> told = Split(info, ",");
  const std::string figures = told.size() < 4 ? "" : Format("{},{},{},{}", told[0], told[1], told[3], told[2]);
  const Begun begun = Begun::Of(player);
  if (!Pays(player, begun, fight)) {
    link.Done();
    if (rule && rule->Is("no-push")) return;
    // He still waits: his link was lost when he was told.
    if (fight && player.lastResult == fight && !player.settlement.IsNull()) return link.Push(12, player.settlement);
    if (fight > 0) return;
    // What a client plays alone, such as an own map, has a result and brings nothing, which he has to be told, too.
    Purse purse(game, player);
    purse.Experience(0);
    purse.Keep();
    return link.Push(12, ResultText(left > right, left, right, figures));
  }
  constexpr int Most = 200;  // in one fight, of anything
  const auto number = [&](size_t at) { return at < told.size() ? std::clamp(ToInt(told[at]), 0, Most) : 0; };
  // In a brawl, only its clients know who has won.
  const bool won = IsBrawl(begun.style) ? number(4) : begun.onTheLeft ? left > right : right > left;
  FightReport report = ReportOf(player, begun, won);
  report.kills = number(1), report.deaths = number(3);
  report.rank = number(6), report.sideRank = number(7), report.godlike = number(8);
  report.best = request["mvpid"].Int() == player.id;
  std::vector<double> when{rule && rule->Is("push-late") ? rule->Number() : 0.2};
  if (rule && rule->Is("no-push")) when.clear();
  if (rule && rule->Is("push-twice")) when.push_back(0.4);
  const Purse::Pushes pushes = Settle(game, player, report, left, right, figures);
  for (const double seconds : when)
    game.host.After(seconds, [this, id = player.id, pushes] {
      for (const auto& [command, push] : pushes) game.Push(id, command, push);
    });
  player.lastResult = fight;
  link.Done();
  if (const Room* const room = Of(player.id); room && room->number == fight) Free(fight);
}

void Rooms::FightIsOver(const ServedFight& fight) {
  // Nobody came; or each gets his own settlement when he is out.
  if (!fight.HasBegun() || fight.style == RoyaleStyle) return Free(fight.number);
  const int left = fight.Score(1), right = fight.Score(0);
  // Who looks on sees it from the owner's side.
  if (const auto room = rooms.find(fight.number); room != rooms.end()) {
    const Json result = ResultText(fight.HasWon(room->second.owner), left, right, fight.Results());
    for (const int role : fight.Spectators()) {
      if (Player* const player = game.host.state.ById(role)) player->settlement = result;
      game.Push(role, 12, result);
    }
  }
  for (const int role : fight.People()) {
    Player* const player = game.host.state.ById(role);
    const Room* const room = Of(role);
    if (!player || !room || room->number != fight.number) continue;  // left before
    try {
      game.host.Together([&] {
        FightReport report = ReportOf(*player, Begun::Of(*player), fight.HasWon(role));
        fight.Report(role, report);
        const Purse::Pushes pushes = Settle(game, *player, report, left, right, fight.Results());
        player->lastResult = fight.number;
        for (const auto& [command, push] : pushes) game.Push(role, command, push);
      });
    } catch (const std::exception& fault) {
      LogError("the fight {} isn't paid to {}: {}", fight.number, role, std::string_view(fault.what()));
    }
  }
  Free(fight.number);
}

void Rooms::Free(int number) {
  const auto room = rooms.find(number);
  if (room == rooms.end()) return;
  if (room->second.kind != Custom && room->second.kind != Squads) return void(rooms.erase(room));
  room->second.fighting = room->second.running = false;
  // Who still reads how it ended would miss the next one. The others' clients soon ask to send him away.
  constexpr auto Reads = std::chrono::seconds(60);
  for (Seat& seat : room->second.seats) {
    if (seat.gid <= 0 || seat.gid == room->second.owner || !std::exchange(seat.ready, false)) continue;
    seat.reads = std::chrono::steady_clock::now() + Reads;
    ToRoom(room->second, Json::Of({{"tp", CmdRoom::ReadyBeginGame}, {"gid", seat.gid}, {"ready", 0}}));
  }
  if (room->second.kind == Squads) SeatAnew(room->second);  // its opponents go home
}

}  // namespace host
