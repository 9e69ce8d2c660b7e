// What players do is counted here, for achievements, tasks and events alike.
#include "data/FightRules.h"
#include "engine/base/text.h"
#include "host/Friends.h"
#include "host/Game.h"
#include "host/Purse.h"
#include "host/Subject.h"

namespace host {

namespace {

// "in all,0,in a row"
const NewDay login([](Purse& purse, int days) {
  const std::string text = purse.player.config["login"].String();
  const auto fields = Split(text, ",");
  // Only a step of exactly one day carries the row on: "9,0,4" becomes "10,0,5" then, and "10,0,1"
  // after any other.
  const int row = days == 1 && fields.size() > 2 ? ToInt(fields[2]) : 0;
  purse.Config("login", Format("{},0,{}", ToInt(fields[0]) + 1, row + 1));
});

const AfterFight fight([](Purse& purse, const FightReport& report) {
  constexpr size_t Godly = 7;  // so many without a pause between them
  const std::string style = std::to_string(report.style), map = std::to_string(report.map);
  const auto count = [&](const char* byStyle, const char* byMap, int by = 1) {
    // Zero would change no counter, but would still be pushed and told to whoever registered
    // OnCount.
    if (by <= 0) return;
    purse.Count(byStyle, style, by);
    purse.Count(byMap, map, by);
  };
  count("modelNum", "mapNum");
  count("modelKill", "mapKill", report.kills);
  purse.Best("modelSingleKill", style, report.kills);
  purse.Best("mapSingleKill", map, report.kills);
  if (report.best) count("modelMvp", "mapMvp");
  if (report.rank == 1) purse.Count("modelMaxKill", style);
  if (report.deaths == 0) purse.Count("modelNoDie", style);

  const auto streaks = Split(report.streaks, "_");
  int godly = 0;
  // Places count from zero, so the sum starts at the seventh entry: "3_1_0_0_0_0_2_1" gives 2 + 1
  // = 3.
  for (size_t i = Godly - 1; i < streaks.size(); ++i) godly += ToInt(streaks[i]);
  count("modelGodly", "mapGodly", godly);

  // Wins in a row, and the longest such row.
  Json rows = purse.player.more["wins"].IsObject() ? purse.player.more["wins"] : Json::Of({});
  // A row belongs to its style: a loss sets only this one to 0, while modelwinning keeps the
  // longest.
  const int row = report.won ? rows[style].Int() + 1 : 0;
  rows.Set(style, row);
  purse.player.more.Set("wins", rows);
  if (report.won) {
    count("modelVic", "mapVic");
    purse.Count("weaponVic", std::to_string(report.weapon));
    purse.Best("modelwinning", style, row);
  }

  const Room* const room = purse.game.rooms.Of(purse.player.id);
  // One friend in any seat is enough; the side he sits on isn't asked. Without a room nobody is
  // looked for, and the two counters below stay as they are.
  const bool withFriend = room && std::ranges::any_of(room->seats, [&](const Seat& seat) {
    return RelationOf(purse.player, seat.gid) == Relation::Friend;
  });
  if (!withFriend) return;
  purse.Count("friendFight", style);
  if (report.won) purse.Count("friendWin", style);
});

}  // namespace

}  // namespace host
