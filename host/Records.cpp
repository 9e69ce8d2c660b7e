/*
 * Repeats the counts of a purse in the records of events and level tasks, and tells the client
 * about them together. The listener progress picks the records, and RaiseIn and RaiseLevels write
 * them to the purse's player, so they are kept or undone with the purse. TellSoon notes only the
 * player's id and sends his records later, as they are by then. EventRecord reads and replaces the
 * record of one event for whoever handles it.
 */
#include "host/Records.h"

#include "core/TimeAction.h"
#include "data/EventTimes.h"
#include "data/GameCache.h"
#include "data/MapRows.h"
#include "data/Role.h"
#include "events/EventTasks.h"
#include "host/Game.h"
#include "host/Purse.h"
#include "host/Subject.h"
#include "ui/UITool.h"

namespace host {

namespace {

constexpr const char* Records = "activityList";

// Who has changed, and hears of it when the present request is over.
std::set<int>& Waiting() {
  static std::set<int> players;
  return players;
}

// Tasks of levels count days under the name that conditions ask for.
constexpr std::string_view Days = "loginDays";

void Raise(Json& counters, Counted counted) {
  // Counted is a copy, so the caller still sees loginDays: RaiseLevels compares the key again
  // after this.
  if (counted.key == Days) counted.key = "login";
  CountIn(counters, counted);
}

void RaiseIn(Player& player, const char* record, const Counted& counted) {
  Json counters = player.records[record].IsNull() ? Json::Of({}) : player.records[record];
  Raise(counters, counted);
  player.records.Set(record, counters);
}

// In the record of an event, whose progress is a text.
void RaiseIn(Player& player, int event, const Counted& counted) {
  EventRecord record = EventRecord::Of(player, event);
  Json counters = Json::Parse(record.candraw).value_or(Json::Of({}));
  Raise(counters, counted);
  Json list = Json::List({});
  // The list is rebuilt without this event, whose new entry goes to the end and stays the only one
  // with its id.
  for (const Json& entry : player.records[Records])
    if (entry["activityid"].Int() != event) list.Add(entry);
  list.Add(Json::Of({{"activityid", event},
                     {"candraw", counters.Text()},
                     {"hasdraw", record.hasdraw},
                     {"otherparam", record.otherparam}}));
  player.records.Set(Records, list);
}

// Only what the tasks of a level ask for: all counters thirty times would be more than a login reply can hold.
Json Asked(const std::deque<LevelMapData>& tasks, const Json& counters) {
  Json asked = Json::Of({});
  for (const LevelMapData& task : tasks)
    if (const std::string_view key = UIToolTaskConditionCur::GetCounter(task.param); !key.empty() && counters.Has(key))
      asked.Set(key, counters[key]);
  return asked;
}

// Levels count from the day on which they are reached, until all their tasks are claimed.
void RaiseLevels(Player& player, const Counted& counted) {
  const int reached = player.info["level"].Int();
  Json list = Json::List({});
  std::set<int> known;
  for (const Json& entry : player.records["levelTaskList"]) {
    known.insert(entry["level"].Int());
    Json changed = entry;
    const auto* const tasks = GameCache::LevelMapDataList.Find(entry["level"].Int());
    const std::string claimed = entry["hasdraw"].String();
    // Each claim is one id in hasdraw: with three tasks "1,2" still counts, while "1,2,3" stops it
    // and leaves candraw as it was.
    if (tasks && Split(claimed, ",").size() < tasks->size()) {
      Json counters = Json::Parse(entry["candraw"].String()).value_or(Json::Of({}));
      Raise(counters, counted);
      changed.Set("candraw", Asked(*tasks, counters).Text());
    }
    list.Add(changed);
  }
  // Reached levels without an entry get one here, several at once if need be, and the present
  // count already goes into it.
  for (const auto& group : GameCache::LevelMapDataList)
    if (group.key <= reached && !known.contains(group.key)) {
      Json counters = Json::Of({});
      // A count of loginDays brings today itself; with both, today would count twice.
      if (counted.key != Days) counters.Set("login", "1");  // today counts
      Raise(counters, counted);
      list.Add(Json::Of({{"level", group.key}, {"candraw", Asked(group.rows, counters).Text()}, {"hasdraw", ""}}));
    }
  player.records.Set("levelTaskList", list);
}

void TellLevels(Game& game, const Player& player) {
  std::string levels;
  for (const Json& entry : player.records["levelTaskList"])
    levels += Format("{}{}#{}#{}", std::string_view(levels.empty() ? "" : "&"), entry["level"].Int(),
                     entry["candraw"].String(), entry["hasdraw"].String());
  if (!levels.empty()) game.Push(player.id, 36, Json::Of({{"leveltasks", levels}}));
}

void TellSoon(Purse& purse) {
  const int id = purse.player.id;
  // Ten counts in one request make one round of pushes: while an id waits, it isn't inserted
  // again.
  if (!Waiting().insert(id).second) return;
  purse.game.host.After(0, [&game = purse.game, id] {
    // Erased first, so that a count from now on asks for a new round. The player is looked up by
    // his id, as the purse may be gone by then, and so may he.
    Waiting().erase(id);
    Player* const player = game.host.state.ById(id);
    if (!player) return;
    game.Push(id, 28, Json::Of({{"ainfo", player->records["ainfo"]}, {"carnival", player->records["carnival"]}}));
    for (const Json& record : player->records[Records]) game.Push(id, 22, record);
    TellLevels(game, *player);
  });
}

const OnCount progress([](Purse& purse, const Counted& counted) {
  if (counted.key == Days) {  // events have theirs from the new day
    RaiseLevels(purse.player, counted);
    return TellSoon(purse);
  }
  RaiseIn(purse.player, "ainfo", counted);
  // The end depends on when this player began; after it his counters for it stand still.
  if (TimeAction::TimeStampToDateTime(Now()) < Carnival::Of(static_cast<int>(purse.player.since)).end)
    RaiseIn(purse.player, "carnival", counted);
  RaiseIn(purse.player, CommonActivityData::Valentine_ID, counted);
  RaiseIn(purse.player, CommonActivityData::Activity51_ID, counted);
  RaiseLevels(purse.player, counted);
  TellSoon(purse);
});

}  // namespace

EventRecord EventRecord::Of(const Player& player, int event) {
  for (const Json& entry : player.records[Records])
    if (entry["activityid"].Int() == event)
      return {entry["candraw"].String(), entry["hasdraw"].String(), entry["otherparam"].String()};
  return {};
}

void EventRecord::Put(Purse& purse, int event) const {
  // All three texts replace the old ones, so a caller starts from Of and changes what he needs.
  // The push goes through the purse, and is sent only if that is kept.
  const Json mine =
      Json::Of({{"activityid", event}, {"candraw", candraw}, {"hasdraw", hasdraw}, {"otherparam", otherparam}});
  Json list = Json::List({});
  for (const Json& entry : purse.player.records[Records])
    if (entry["activityid"].Int() != event) list.Add(entry);
  list.Add(mine);
  purse.player.records.Set(Records, list);
  purse.Push(22, mine);
}

std::string Added(const std::string& list, std::string_view id) {
  // "0" stands for an empty list: with 5 it becomes "5", while "1,5" with 12 becomes "1,5,12".
  // Whether the id is there already isn't checked.
  return list.empty() || list == "0" ? std::string(id) : list + "," + std::string(id);
}

void TellProgress(Purse& purse) { TellSoon(purse); }

}  // namespace host
