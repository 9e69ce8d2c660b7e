// Running events: what they ask, how far players are, and what they take for it.
#include "core/TimeAction.h"
#include "data/EventTimes.h"
#include "data/GameCache.h"
#include "data/Role.h"
#include "data/ShopRows.h"
#include "engine/base/random.h"
#include "events/EventTasks.h"
#include "host/ChildrensDay.h"
#include "host/Editions.h"
#include "host/EventFeed.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Purse.h"
#include "host/Records.h"
#include "host/Shops.h"
#include "host/Subject.h"

namespace host {

namespace {

constexpr int Activities = 27, FirstRecharge = 4;

// The events begin on the day on which these servers ran first.
const Json& Feed(Game& game) {
  // Kept for the whole process and made anew when the calendar day changes. The exchange compares
  // and stores the day in one step, and a static day starts at 1970-01-01, so the first call makes
  // the feed. The reference stays good, but what it shows changes with the next day's feed.
  static Json feed;
  static std::chrono::local_days madeOn;
  const int64_t now = Now() / 1000;
  const auto today = std::chrono::floor<std::chrono::days>(TimeAction::UnixTimeStampToDateTime(now));
  if (std::exchange(madeOn, today) == today) return feed;
  // The first call of all stores its moment, and later ones count from it. Another "since" would
  // shift the start and number of each event.
  if (!game.host.state.Shared("events").Has("since")) game.host.state.Share("events", Json::Of({{"since", now}}));
  feed = EventFeed(game.host.state.Shared("events")["since"].Long(), now);
  DataChaneg::DoDataChaneg(feed);
  return feed;
}

// Each list becomes a key of its own at the top of the reply, such as "activityTimeList".
const LoginPart events([](Game& game, const Player&, Json& reply) {
  for (const auto& [key, list] : Feed(game).Members()) reply.Set(key, list);
});

// Feed is called for its effect here, as it renews the day's tables. BeginEditions comes before
// the logins are counted: it may empty "ainfo" and the Valentine_ID counters, and in the other
// order it would wipe out today's login.
const NewDay day([](Purse& purse, int days) {
  Feed(purse.game);
  BeginEditions(purse);
  // "days,?,in a row"
  const std::string login = purse.player.config["login"].String();
  const auto before = Split(login, ",");
  // With "4,0,2" before, one day later gives "5,0,3", and three days later "5,0,1": the total
  // grows, the row begins again.
  const int all = ToInt(before[0]) + 1, row = days == 1 && before.size() > 2 ? ToInt(before[2]) + 1 : 1;
  const std::string text = Format("{},0,{}", all, row);
  purse.Config("login", text);
  for (const char* const record : {"ainfo", "carnival"}) {
    Json counters = purse.player.records[record].IsNull() ? Json::Of({}) : purse.player.records[record];
    purse.player.records.Set(record, counters.Set("login", text));
  }
  Json today = purse.player.records["dayConfig"];
  // These counters are for a single day, so the login is set to one instead of being carried on.
  purse.player.records.Set("dayConfig", today.Set("login", "1,0,1"));
  EventRecord noon = EventRecord::Of(purse.player, CommonActivityData::Valentine_ID);
  // The counters lie in the record as text. Text that can't be parsed begins again as an empty
  // object, and the login is added beside whatever else is there.
  Json counters = Json::Parse(noon.candraw).value_or(Json::Of({}));
  noon.candraw = counters.Set("login", text).Text();
  noon.Put(purse, CommonActivityData::Valentine_ID);
  purse.Count("loginDays");
});

// What fights bring for events, beside what they count.
const AfterFight finds([](Purse& purse, const FightReport& report) {
  constexpr int Spray = 19, Medal = 18, CardTicket = 70053, OfNewYear = 208;
  constexpr int Clues[] = {7, 16};
  constexpr double ClueOdds = 0.35;
  Feed(purse.game);
  if (RunningEvent(ActivityTimeType::劳动节活动)) {
    const int found = report.won ? 6 : 4;
    purse.Give(Spray, found);
    purse.Count("props", std::to_string(Spray), found);
  }
  if (RunningEvent(ActivityTimeType::勋章兑奖励)) purse.Give(Medal, report.won ? 2 : 1);
  if (RunningEvent(ActivityTimeType::六一节活动)) purse.Give(CardTicket, 2);
  // The upper end of Range has to be exclusive, as the size is passed: two clues give places 0 and
  // 1.
  if (RunningEvent(ActivityTimeType::长线活动) && Random::Value() < ClueOdds)
    purse.Give(Clues[Random::Range(0, static_cast<int>(std::size(Clues)))], 1);
  if (RunningEvent(ActivityTimeType::春节活动)) {
    const auto row = std::ranges::find(GameCache::actConditions, OfNewYear, &ActivityCondition::Type);
    // Needs a row of type 208 with at least two rewards. With seven of them, the first is given
    // and one of places 1 to 6.
    const std::vector<RewardShowData>& finds = row->GetRewardShowDataList();
    purse.Give({finds[0], finds[static_cast<size_t>(Random::Range(1, static_cast<int>(finds.size())))]});
  }
});

// Claims

void ClaimTask(Game& game, Link& link, const Json& request) {
  game.Ask(*link.player);
  const int id = request["cid"].Int();
  const ActivityCondition* const row = GameCache::actConditions.Find(id);
  // A first recharge is looked up by its type; for the others the request names the event in
  // "tid".
  const ActivityTime* const event = request["tp"].Int() == FirstRecharge
                                        ? RunningEvent(ActivityTimeType::首充活动)
                                        : GameCache::actTimes.Find(request["tid"].Int());
  const std::vector<int> types = event ? ListedConditions(*event) : std::vector<int>();
  // The event must list the row's type, or a goal could be claimed through some other event that
  // happens to run.
  if (!row || !event || !Runs(*event) || !std::ranges::count(types, row->Type)) return link.Refuse("活动已经结束");
  const EventTasks tasks(event->ID, row->Type);
  // Each kind of task is claimed by one request number only, so an id sent with the wrong "tp" is
  // refused even when its goal is reached.
  if (tasks.ClaimRequest() != request["tp"].Int()) return link.Refuse("还不能领取");
  const std::vector<Goal> goals = tasks.All();
  const auto goal = std::ranges::find(goals, id, &Goal::id);
  if (goal == goals.end() || goal->Is() != ClaimState::Ready) return link.Refuse("还不能领取");
  if (IsForAnotherDay(*row)) return link.Refuse("还不能领取");

  Purse purse(game, *link.player);
  for (const RewardShowData& cost : goal->costs)
    if (!purse.Pay(cost.ItemId, cost.ItemNum)) return link.Refuse("物品不足");
  purse.Give(goal->rewards);
  // A claim is kept in the event's own record if it has one, otherwise in the common "activity"
  // list, which the client is told at once. ForgetClaims in Editions.cpp clears the same two
  // places by the same choice, so they have to change together.
  if (const int record = tasks.RecordId()) {
    EventRecord state = EventRecord::Of(purse.player, record);
    state.hasdraw = Added(state.hasdraw, std::to_string(id));
    RunOn(state, *row);
    state.Put(purse, record);
  } else {
    purse.player.records.Set("activity", Added(purse.player.records["activity"].String(), std::to_string(id)));
    purse.Push(28, Json::Of({{"activity", purse.player.records["activity"]}}));
  }
  purse.Keep(Purse::Shown);
  link.Done();
}
// All six share one handler, which goes by the "tp" in the request's body.
const Answer general(Activities, 1, ClaimTask), carnival(Activities, 2, ClaimTask),
    charged(Activities, FirstRecharge, ClaimTask), noon(Activities, 13, ClaimTask), mayDay(Activities, 14, ClaimTask),
    childrensDay(Activities, 16, ClaimTask);

// Stages depend on how many tasks are done. The claimed id joins "finalRewardKey" in the record
// that also holds the login counter, so the record is read, changed and put back whole.
const Answer carnivalStage(Activities, 3, [](Game& game, Link& link, const Json& request) {
  game.Ask(*link.player);
  const std::vector<Goal> stages = CarnivalStages(Carnival::Now().TasksDone());
  const auto stage = std::ranges::find(stages, request["index"].Int(), &Goal::id);
  if (stage == stages.end() || stage->Is() != ClaimState::Ready) return link.Refuse("还不能领取");
  Purse purse(game, *link.player);
  purse.Give(stage->rewards);
  Json state = purse.player.records["carnival"].IsNull() ? Json::Of({}) : purse.player.records["carnival"];
  state.Set("finalRewardKey", Added(state["finalRewardKey"].String(), std::to_string(stage->id)));
  purse.player.records.Set("carnival", state);
  purse.Push(28, Json::Of({{"carnival", Json::Of({{"finalRewardKey", state["finalRewardKey"]}})}}));
  purse.Keep(Purse::Shown);
  link.Done();
});

// A made-up crowd of them, that grows with the day.
const Answer payers(Activities, 11, [](Game&, Link& link, const Json&) {
  constexpr int64_t HalfAnHour = 1800000;
  // Counts the half hours since midnight UTC: at 06:00 it is 12, which gives 132. It climbs from
  // 120 to 167 and then falls back.
  link.Reply(Json::Of({{"succ", 1}, {"chargeNum", 120 + Now() / HalfAnHour % 48}}));
});

// Days in a row on which somebody recharged: "days,last day".
const Recharged recharged([](Purse& purse, const Recharge& pack) {
  EventRecord record = EventRecord::Of(purse.player, CommonActivityData::Activity51_ID);
  Json counters = Json::Parse(record.candraw).value_or(Json::Of({}));
  const std::string old = counters["a82"].String();
  const auto before = Split(old, ",");
  const int today = purse.player.more["day"].Int(), last = before.size() > 1 ? ToInt(before[1]) : 0;
  // With "3,20" stored, a recharge on day 21 gives "4,21" and one on day 23 gives "1,23". A second
  // one on day 20 changes nothing.
  if (last != today) counters.Set("a82", Format("{},{}", last == today - 1 ? ToInt(before[0]) + 1 : 1, today));
  record.candraw = counters.Text();
  record.Put(purse, CommonActivityData::Activity51_ID);
});

}  // namespace

}  // namespace host
