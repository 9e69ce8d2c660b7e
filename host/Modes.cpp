// The day's fight styles and weapon, rank battles, and what they leave behind.
#include "host/Modes.h"

#include "core/TimeAction.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/RankRows.h"
#include "engine/base/text.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Neighbours.h"
#include "host/Purse.h"
#include "host/Subject.h"

namespace host {

namespace {

// Whole days since 1970 in the time that TimeStampToDateTime gives, so what depends on it changes
// at that clock's midnight.
int Today() {
  return static_cast<int>(
      std::chrono::floor<std::chrono::days>(TimeAction::TimeStampToDateTime(Now())).time_since_epoch().count());
}

// Goes from 10101 to 10107 and starts again: day 20000 leaves a rest of 1 when divided by 7, which
// gives 10102.
int KindOfTheDay() {
  constexpr int Kinds = 7, FirstKind = 10101;
  return FirstKind + Today() % Kinds;
}

// A brawl each day, and something with another weapon than one's own: windows offer the first two beside the usual.
const LoginPart modes([](Game&, const Player&, Json& reply) {
  constexpr const char* Days[] = {"8,3,1", "2,4,1", "2,3,1", "8,4,1"};
  reply.Set("daymodel", Days[Today() % static_cast<int>(std::size(Days))]);
  reply.Set("dayweapon", std::to_string(KindOfTheDay()));
});

constexpr int RankStyle = 6;

// "kind,games,longest,wins,best,now;...": kind 1 alone, 2 in a team; the last but one is a step.
std::string Record(const std::string& old, int kind, bool won, int step) {
  std::string text;
  bool known = false;
  // Nothing precedes the first number of the text, a semicolon the first of a later entry, and a
  // comma the others.
  const auto add = [&](const std::vector<int>& entry) {
    for (size_t i = 0; i < entry.size(); ++i)
      text += Format("{}{}", std::string_view(i ? "," : text.empty() ? "" : ";"), entry[i]);
  };
  // One more fight of this kind. With a win at step 2, "1,5,3,4,0,2" becomes "1,6,3,5,2,3": six
  // games, five wins, and a run of three that equals the longest. The run has to be updated before
  // the longest is compared with it.
  const auto count = [&](std::vector<int> entry) {
    // An entry that is new or too short is filled up with zeros, so that the indexes below exist.
    entry.resize(6);
    entry[0] = kind;
    ++entry[1];
    entry[5] = won ? entry[5] + 1 : 0;
    entry[2] = std::max(entry[2], entry[5]);
    entry[3] += won;
    entry[4] = std::max(entry[4], step);
    add(entry);
    known = true;
  };
  for (const std::string_view part : Split(old, ";")) {
    std::vector<int> entry;
    for (const std::string_view number : Split(part, ",")) entry.push_back(ToInt(number));
    if (entry.empty() || entry[0] == 0) continue;
    entry[0] == kind ? count(entry) : add(entry);
  }
  if (!known) count({});
  return text;
}

const AfterFight ranks([](Purse& purse, const FightReport& report) {
  if (report.style != RankStyle) return;
  const Json& info = purse.player.info;
  // Victories in a row; below 0 defeats.
  const int before = info["stepScore"].Int();
  // A change of fortune starts a new count: after 3 wins another win gives 4 and a defeat -1;
  // after 2 defeats a win gives 1.
  const int series = report.won ? std::max(before, 0) + 1 : std::min(before, 0) - 1;
  const RankPlace place = RankPlace{info["step"].Int(), info["stepExp"].Int()}.After(series);
  purse.Info("stepScore", series);
  purse.Info("step", place.step);
  purse.Info("stepExp", place.points);
  purse.Info("stepUpExp", place.Full());
  if (place.step > 0) purse.Best("warOrder", "#0", place.step);
  const Team* const team = purse.game.teams.Of(purse.player.id);
  purse.Config("rgInfo", Record(purse.player.config["rgInfo"].String(), team ? team->kind : 1, report.won, place.step));
  purse.game.host.After(0, [&game = purse.game, role = purse.player.id] { game.teams.TellMember(role); });
});

// The lists of brawls: kills, wins, fights. Neighbours brawl as well.

const AfterFight brawls([](Purse& purse, const FightReport& report) {
  if (report.style != 3 && report.style != 4) return;
  Json& more = purse.player.more;
  Json all = more["brawls"].IsNull() ? Json::Of({}) : more["brawls"];
  const auto add = [&](const char* key, int by) { all.Set(key, all[key].Int() + by); };
  // The keys are the kinds by which GetLdTop reads these numbers.
  add("1", report.kills);
  add("2", report.rank == 1 ? 1 : 0);
  add("3", 1);
  more.Set("brawls", all);
});

const Answer best("GetLdTop", [](Game& game, Link& link, const Json&) {
  constexpr const char* Own[] = {"oknr", "ofnr", "onr"};
  constexpr size_t Shown = 20;
  struct Line {
    int id, num;
    std::string name;
  };
  Json rows = Json::List({}), reply = Json::Of({{"succ", 1}});
  for (int kind = 1; kind <= 3; ++kind) {
    std::vector<Line> lines;
    const int each[] = {0, 9, 1, 3};
    // Made-up scores that grow with the level: the neighbour 504 of level 31 gets 139 kills, 15
    // wins and 46 fights, as 504 % 7 adds nothing. Kinds begin at 1, so the first factor only
    // fills the place of 0.
    for (const Person& person : Neighbours())
      lines.push_back({person.id, person.level * each[kind] / 2 + person.id % 7, person.name});
    for (const auto& [account, player] : game.host.state.All())
      if (const int num = player->more["brawls"][std::to_string(kind)].Int())
        lines.push_back({player->id, num, player->info["name"].String()});
    // Neighbours were added first and the sort is stable, so they stay ahead of players with the
    // same number.
    std::ranges::stable_sort(lines, std::ranges::greater(), &Line::num);
    // His place is sought in the whole list, not only in the twenty lines shown. A player without
    // a score was not added and gets -1.
    const auto own = std::ranges::find(lines, link.player->id, &Line::id);
    reply.Set(Own[kind - 1], own == lines.end() ? -1 : static_cast<int>(own - lines.begin()) + 1);
    for (size_t i = 0; i < std::min(Shown, lines.size()); ++i)
      rows.Add(
          Json::Of({{"tp", kind}, {"rank", static_cast<int>(i) + 1}, {"num", lines[i].num}, {"cn", lines[i].name}}));
  }
  reply.Set("arr", rows);
  link.Reply(std::move(reply));
});

}  // namespace

int PayOf(const Player& player, const FightReport& report) {
  constexpr int ForWinners = 120, ForLosers = 60;
  if (report.style == RankStyle) return RankPlace{player.info["step"].Int()}.Coins(report.won);
  return report.won ? ForWinners : ForLosers;
}

// The lowest ID wins, so the choice does not depend on the order of the items. It is 0 when no
// weapon is of the day's kind.
int WeaponOfTheDay() {
  int first = 0;
  for (const Item& item : GameCache::Items)
    if (item.Subtype1 == static_cast<int>(TbItemSubType1::武器) && item.Subtype2 == KindOfTheDay() &&
        (!first || item.ID < first))
      first = item.ID;
  return first;
}

}  // namespace host
