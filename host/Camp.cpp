// The weekend's battle of the camps: who is in which, what their fights bring, and how both stand.
#include "host/Camp.h"

#include "core/TimeAction.h"
#include "data/ActivityRows.h"
#include "data/CommonActivityData.h"
#include "data/GameCache.h"
#include "engine/base/text.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Neighbours.h"
#include "host/Purse.h"
#include "host/Subject.h"

namespace host {

namespace {

// Runs the weekly battle of two camps from the clock and the table's rows. Phases, the week's
// number and the neighbours' points are worked out whenever they are needed, while a player's
// camp, points and claims are kept in his record for the week. He joins, his fights add points
// during the fighting, and the claims pay by points, rank or result. PointsOf and Ranking put
// players and neighbours together, and CampOf tells other code who fights for whom.
constexpr int Requests = 27, Rankings = 16, Activity = 22, Edition = 1;
enum Operation { Totals = 6, JoinCamp, ClaimPoints, ClaimRank, ClaimResult };
// The order matters: phases are compared with < and serve as index into the announcements.
enum Phase { Before, Joining, Fighting, Rewards };

// Null if the edition has no row for this camp; the handlers use that to refuse players without a
// camp.
const WeekendBattle* RowOf(int camp) {
  for (const WeekendBattle& row : GameCache::weekendBattleList)
    if (row.active_number == Edition && row.camp_type == camp) return &row;
  return nullptr;
}

constexpr int64_t Day = 24 * 3600, Week = 7 * Day;

// Seconds since Monday, of "6;20,30".
int64_t SinceMonday(const std::string& text) {
  const std::vector<std::string_view> parts = Split(text, ";");
  const std::vector<std::string_view> time = Split(parts.size() > 1 ? parts[1] : "", ",");
  const auto part = [&](size_t index) { return index < time.size() ? ToInt(time[index]) : 0; };
  // "6;20,30" is day 6 at 20:30: (5 * 24 + 20) * 3600 + 30 * 60 = 505800. Missing parts of the
  // time count as 0.
  return ((ToInt(parts[0]) - 1) * 24 + part(0)) * 3600 + part(1) * 60 + part(2);
}
// Since one could first join a camp, in all weeks. A battle lasts until others may join the next one, so that the
// rewards may wait beyond a Sunday.
int64_t SinceFirst() {
  constexpr int64_t MondayOfZero = 4 * Day;  // the first of January 1970 was a Thursday
  const auto now =
      std::chrono::duration_cast<std::chrono::seconds>(TimeAction::TimeStampToDateTime(Now()).time_since_epoch());
  // Taking off the start as well makes each week begin when joining opens, not on Monday.
  return now.count() - MondayOfZero - SinceMonday(RowOf(1)->start_time);
}
// Goes up by one when joining opens, and with that the players' states of the week before stop
// counting.
int64_t WeekNumber() { return SinceFirst() / Week; }
// Seconds from this battle's beginning, of a moment and of now.
int64_t Moment(const std::string& text) {
  // A week is added before the remainder, so that a moment early in the next week comes out after
  // the start. From "5;12,0" to "1;6,0" it is 21600 - 388800 + 604800 = 237600 seconds, or 66
  // hours.
  return (SinceMonday(text) - SinceMonday(RowOf(1)->start_time) + Week) % Week;
}
int64_t Passed() { return SinceFirst() % Week; }

// Before also covers the time after the end, until the next battle opens. The moments are checked
// in their order, so each has to lie after the one before it.
int PhaseNow() {
  const WeekendBattle* const row = RowOf(1);
  if (!row || Passed() >= Moment(row->end_time)) return Before;
  return Passed() < Moment(row->combat_time) ? Joining : Passed() < Moment(row->settlement_time) ? Fighting : Rewards;
}
// For how long they have fought; it stands still once the battle is decided.
int64_t Fought() {
  const int64_t begin = Moment(RowOf(1)->combat_time), end = Moment(RowOf(1)->settlement_time);
  // 0 until the fighting begins, and the full length after it.
  return std::clamp<int64_t>(Passed(), begin, end) - begin;
}

// In Player::more: {"camp":{"week":N,"camp":1,"points":12,"wins":4,"taken":"1f,1v5"}}. A new week begins anew.
Json StateOf(const Player& player) {
  const Json& state = player.more["camp"];
  // A state of another week is ignored here, not erased; the next write replaces it.
  return state["week"].Long() == WeekNumber() ? state : Json::Of({{"week", WeekNumber()}});
}

// How both camps stand. Neighbours fight for them, too.
std::pair<int, int> PointsOf(Game& game) {
  const int64_t fought = Fought() / 600;
  // Neighbours bring each camp 5 to 7 points for every ten minutes, changing with the week. If its
  // number divides by 3, an hour brings 6 * 5 = 30 and 6 * 6 = 36. Nothing is stored, so each call
  // at the same time gives the same.
  int points[] = {0, static_cast<int>(fought * (5 + WeekNumber() % 3)),
                  static_cast<int>(fought * (5 + (WeekNumber() + 1) % 3))};
  for (const auto& [account, player] : game.host.state.All()) {
    const Json state = StateOf(*player);
    // Index 0 collects those without a camp and is dropped at the end.
    points[std::clamp(state["camp"].Int(), 0, 2)] += state["points"].Int();
  }
  return {points[1], points[2]};
}

struct Place {
  int id = 0, points = 0, wins = 0;
  std::string name;
};
std::vector<Place> Ranking(Game& game) {
  std::vector<Place> places;
  const int64_t fought = Fought() / 7200;
  for (const Person& person : Neighbours()) {
    // After twelve hours fought is 6; a neighbour whose id leaves 4 when divided by 5 then has 6 *
    // 5 / 3 = 10 wins.
    const int wins = static_cast<int>(fought * (person.id % 5 + 1)) / 3;
    if (wins) places.push_back({person.id, wins * 3 + person.id % 4, wins, person.name});
  }
  for (const auto& [account, player] : game.host.state.All())
    if (const Json state = StateOf(*player); state["points"].Int() > 0)
      places.push_back({player->id, state["points"].Int(), state["wins"].Int(), player->info["name"].String()});
  // Equal points keep their order, so neighbours stand before players with as many. The position
  // is the rank, and no two share one.
  std::ranges::stable_sort(places, std::ranges::greater(), &Place::points);
  return places;
}

Json Entry(Game& game, const Player& player) {
  const Json state = StateOf(player);
  // Rank 0 is for players without points, who aren't in the ranking; for others it begins at 1.
  int rank = 0;
  if (const std::vector<Place> places = Ranking(game); state["points"].Int() > 0)
    rank = static_cast<int>(std::ranges::find(places, player.id, &Place::id) - places.begin()) + 1;
  return Json::Of({{"activityid", CommonActivityData::Camp_ID},
                   {"candraw", Format("{},{},{}", state["camp"].Int(), state["points"].Int(), rank)},
                   {"hasdraw", state["taken"].String()},
                   {"otherparam", ""}});
}

void Tell(Game& game, const Player& player) {
  Json news = Entry(game, player);
  news.Set("refreshinfo", Format("{},{}", Edition, PhaseNow()));
  game.Push(player.id, Activity, news);
}

// Also for those who are there a phase begins on time.
const EachMinute phases([](Game& game) {
  static int told = PhaseNow();  // a server that starts late begins no phase
  // Puts the new phase into told and compares the old one, so the rest runs once for each change
  // and told can choose the text.
  if (std::exchange(told, PhaseNow()) == PhaseNow()) return;
  constexpr int Line = 24, Announcement = 2;
  constexpr const char* News[] = {"", "周末阵营战正在报名，快来选择你的阵营！",
                                  "阵营战正在进行，赢得战斗，为你的阵营增加胜点！", "阵营战结束了，别忘了领取奖励！"};
  // Goes through a copy, so that links may come or go while they are being told.
  for (const auto& link : std::set(game.host.links)) {
    if (!link->player) continue;
    Tell(game, *link->player);
    if (told != Before) link->Push(Line, Json::Of({{"tp", Announcement}, {"mg", News[told]}, {"num", 2}}));
  }
});

const LoginPart login([](Game& game, const Player& player, Json& reply) {
  reply.Set("anumber", Edition);
  reply.Set("astate", PhaseNow());
  // Adds to a list that may already be in the reply instead of replacing it.
  Json list = reply["activityList"].IsArray() ? reply["activityList"] : Json::List({});
  list.Add(Entry(game, player));
  reply.Set("activityList", list);
});

const Answer totals(Requests, Totals, [](Game& game, Link& link, const Json&) {
  const auto [left, right] = PointsOf(game);
  link.Reply(Json::Of({{"succ", 1}, {"vp", Format("1,{};2,{}", left, right)}}));
});

const Answer join(Requests, JoinCamp, [](Game& game, Link& link, const Json& request) {
  Player& player = *link.player;
  Json state = StateOf(player);
  const int camp = request["btp"].Int(), phase = PhaseNow();
  // The camp is chosen once for a battle; joining is still possible while the others fight.
  if (state["camp"].Int()) return link.Refuse("您已经加入阵营");
  if (!RowOf(camp) || (phase != Joining && phase != Fighting)) return link.Refuse("不在活动时间内！");
  state.Set("camp", camp);
  player.more.Set("camp", state);
  game.host.state.Save(player);
  link.Done();
  Tell(game, player);
});

// Each reward once: the token says which.
void Claim(Game& game, Link& link, const std::string& what, const std::vector<RewardShowData>& rewards) {
  Player& player = *link.player;
  Json state = StateOf(player);
  // The row's id and the kind, as in "1f" or "1v5". Callers have made sure that the camp has a
  // row.
  const std::string taken = state["taken"].String(), token = std::to_string(RowOf(state["camp"].Int())->id) + what;
  if (Contains("," + taken + ",", "," + token + ",")) return link.Refuse("已经领取过了");
  state.Set("taken", taken.empty() ? token : taken + "," + token);
  Purse purse(game, player);
  player.more.Set("camp", state);
  // The token is already in the player's state when the rewards are given, and Keep follows for
  // both.
  purse.Give(rewards);
  purse.Keep(Purse::Shown);
  link.Done();
  Tell(game, player);
}

void ClaimBand(Game& game, Link& link, const std::string& what, const std::vector<IntervalRewardData>& bands,
               int value) {
  // Both limits belong to the band, and the first that fits is paid.
  for (const IntervalRewardData& band : bands)
    if (value >= band.min && value <= band.max) return Claim(game, link, what, band.datalist);
  link.Refuse("未达成领取条件");
}

const Answer claimPoints(Requests, ClaimPoints, [](Game& game, Link& link, const Json& request) {
  const Json state = StateOf(*link.player);
  const WeekendBattle* const row = RowOf(state["camp"].Int());
  const int target = request["vm"].Int();
  // Points can be claimed during the fighting and afterwards; rank and result have to wait for the
  // last phase.
  if (!row || PhaseNow() < Fighting || state["points"].Int() < target) return link.Refuse("未达成领取条件");
  ClaimBand(game, link, Format("v{}", target), row->GetWinPointReward(link.player->info["sex"].Int()), target);
});

const Answer claimRank(Requests, ClaimRank, [](Game& game, Link& link, const Json&) {
  const WeekendBattle* const row = RowOf(StateOf(*link.player)["camp"].Int());
  const std::vector<Place> places = Ranking(game);
  // Players without points aren't found here and are refused.
  const auto own = std::ranges::find(places, link.player->id, &Place::id);
  if (!row || PhaseNow() != Rewards || own == places.end()) return link.Refuse("未达成领取条件");
  ClaimBand(game, link, "r", row->GetRankReward(link.player->info["sex"].Int()),
            static_cast<int>(own - places.begin()) + 1);
});

const Answer claimResult(Requests, ClaimResult, [](Game& game, Link& link, const Json&) {
  const Json state = StateOf(*link.player);
  const int camp = state["camp"].Int(), sex = link.player->info["sex"].Int();
  const WeekendBattle* const row = RowOf(camp);
  if (!row || PhaseNow() != Rewards || state["points"].Int() < row->min_num) return link.Refuse("胜点不足，不可领取");
  const auto [left, right] = PointsOf(game);
  // A draw is a victory for both. With 40 to 30, left > right is true, so camp 1 has won and camp
  // 2 has not.
  const bool won = left == right || (left > right) == (camp == 1);
  Claim(game, link, "f", won ? row->GetAwardWinReward(sex) : row->GetAwardFailReward(sex));
});

const Answer ranking(Rankings, 6, [](Game& game, Link& link, const Json&) {
  constexpr size_t Shown = 50;
  Json list = Json::List({});
  int rank = 0;
  // The rank is counted for each place, shown or not, so that a player in place 73 is added after
  // the first 50 with his true rank.
  for (const Place& place : Ranking(game))
    if (++rank <= static_cast<int>(Shown) || place.id == link.player->id)
      list.Add(
          Json::Of({{"id", place.id}, {"rank", rank}, {"name", place.name}, {"vp", place.points}, {"vn", place.wins}}));
  link.Reply(Json::Of({{"succ", 1}, {"list", list}}));
});

// Three points for a fight that was won, one for the others.
const AfterFight points([](Purse& purse, const FightReport& report) {
  constexpr int Won = 3, Lost = 1;
  Player& player = purse.player;
  Json state = StateOf(player);
  // Fights outside the battle, or of players without a camp, bring nothing.
  if (PhaseNow() != Fighting || state["camp"].Int() == 0) return;
  const int more = report.won ? Won : Lost;
  state.Set("points", state["points"].Int() + more);
  state.Set("wins", state["wins"].Int() + (report.won ? 1 : 0));
  player.more.Set("camp", state);
  // Made after the new state is set, so that the points and the rank in it are the new ones.
  Json news = Entry(purse.game, player);
  news.Set("msg", Format("阵营战：胜点 +{}", more));
  purse.Push(Activity, news);
});

}  // namespace

// Neighbours are in the one or the other.
int CampOf(Game& game, int role) {
  if (PhaseNow() != Fighting) return 0;
  if (const Player* const player = game.host.state.ById(role)) return StateOf(*player)["camp"].Int();
  // An even number gives camp 1 and an odd one camp 2, so a neighbour keeps his camp without any
  // record.
  return RoleInSeat(role) % 2 + 1;
}

}  // namespace host
