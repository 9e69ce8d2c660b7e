#include "host/Editions.h"

#include "data/CommonActivityData.h"
#include "data/EventTimes.h"
#include "data/GameCache.h"
#include "engine/base/text.h"
#include "events/EventTasks.h"
#include "host/ChildrensDay.h"
#include "host/Purse.h"
#include "host/Records.h"
#include "host/Season.h"

namespace host {

namespace {

using T = ActivityTimeType;

// Of an event that has a record of its own.
template <int Id>
void NewCounters(Purse& purse, const ActivityTime&) {
  EventRecord record = EventRecord::Of(purse.player, Id);
  record.candraw = "{}";
  record.Put(purse, Id);
}

enum Claims : bool { ForLife, Anew };

constexpr struct Rule {
  T event;
  Claims claims;                                                       // of the tasks that it lists
  void (*begin)(Purse& purse, const ActivityTime& edition) = nullptr;  // what else is new: counters, places, boards
} Rules[] = {
    {T::中午登录礼包, Anew},
    {T::任务集勋章, Anew, [](Purse& purse, const ActivityTime&) { purse.player.records.Set("ainfo", Json::Of({})); }},
    {T::勋章兑奖励, Anew},
    {T::长线活动, Anew},
    {T::情人节活动, Anew, NewCounters<CommonActivityData::Valentine_ID>},
    {T::劳动节活动, Anew, NewCounters<CommonActivityData::Activity51_ID>},
    {T::六一节活动, Anew, [](Purse& purse, const ActivityTime&) { BeginChildrensDay(purse); }},
    {T::春节活动, Anew,
     [](Purse& purse, const ActivityTime&) {
       for (const int record : {CommonActivityData::NyearNYF_ID, CommonActivityData::NyearTG_ID})
         EventRecord{"0", "0", ""}.Put(purse, record);
     }},
    // Each race has places of its own. A level or a step is reached once in a life, and paid once.
    {T::开服冲级冲阶赛, ForLife,
     [](Purse& purse, const ActivityTime&) {
       for (const char* const places : {"bluntFG", "bluntFS"}) purse.Config(places, "");
     }},
    {T::战阶赛, ForLife, BeginSeason},
    // What somebody paid for, and a player's first days, don't come again.
    {T::首充活动, ForLife},
    {T::嘉年华活动, ForLife},
};

// "0" when nothing is left: clients pass over an empty text.
std::string Without(const std::string& claimed, int type) {
  std::string left;
  for (const std::string_view id : Split(claimed, ","))
    if (const ActivityCondition* const row = GameCache::actConditions.Find(ToInt(id)); row && row->Type != type)
      left = Added(left, id);
  return left.empty() ? "0" : left;
}

void ForgetClaims(Purse& purse, const ActivityTime& event) {
  for (const int type : ListedConditions(event)) {
    if (const int id = EventTasks(event.ID, type).RecordId()) {
      EventRecord record = EventRecord::Of(purse.player, id);
      record.hasdraw = Without(record.hasdraw, type);
      record.Put(purse, id);
    } else {
      purse.player.records.Set("activity", Without(purse.player.records["activity"].String(), type));
    }
  }
}

}  // namespace

void BeginEditions(Purse& purse) {
  Json editions = purse.player.more["editions"].IsNull() ? Json::Of({}) : purse.player.more["editions"];
  for (const ActivityTime& event : GameCache::actTimes) {
    const std::string key = std::to_string(event.ID);
    if (editions[key].Int() == event.Num) continue;
    editions.Set(key, event.Num);
    const auto rule = std::ranges::find(Rules, static_cast<T>(event.Type), &Rule::event);
    if (rule == std::end(Rules)) continue;
    if (rule->claims == Anew) ForgetClaims(purse, event);
    if (rule->begin) rule->begin(purse, event);
  }
  purse.player.more.Set("editions", editions);
}

}  // namespace host
