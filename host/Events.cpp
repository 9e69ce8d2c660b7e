// Running events: what they ask, how far players are, and what they take for it.
#include "core/GameCache.h"
#include "core/TimeAction.h"
#include "data/EventTimes.h"
#include "data/Role.h"
#include "data/ShopRows.h"
#include "engine/base/random.h"
#include "events/EventTasks.h"
#include "host/EventFeed.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Purse.h"
#include "host/Records.h"
#include "host/Shops.h"
#include "host/Subject.h"

namespace host {

namespace {

constexpr int Activities = 27, Run = 602, Cards = 603, RunEvent = 15;

// The events begin on the day on which these servers ran first.
const Json& Feed(Game& game) {
  static Json feed;
  static int64_t madeAt = 0;
  const int64_t now = Now() / 1000, Hour = 3600;
  if (now / Hour == madeAt / Hour) return feed;
  madeAt = now;
  if (!game.host.state.Shared("events").Has("since")) game.host.state.Share("events", Json::Of({{"since", now}}));
  feed = EventFeed(game.host.state.Shared("events")["since"].Long(), now);
  DataChaneg::DoDataChaneg(feed);
  return feed;
}

const LoginPart events([](Game& game, const Player&, Json& reply) {
  for (const auto& [key, list] : Feed(game).Members()) reply.Set(key, list);
});

// Progress that isn't counted one by one

int DayOfRun() {
  const ActivityTime* const event = GameCache::actTimes.Find(RunEvent);
  const auto start = event ? TimeAction::Parse(event->StartTime) : std::nullopt;
  if (!start) return 1;
  return static_cast<int>((std::chrono::floor<std::chrono::days>(TimeAction::GetCurSysTime()) -
                           std::chrono::floor<std::chrono::days>(*start)).count()) + 1;
}

std::string NewCards() {
  constexpr int Pictures = 12;
  std::vector<int> cards;
  for (int i = 0; i < 2 * Pictures; ++i) cards.push_back(i % Pictures);
  for (size_t i = cards.size() - 1; i > 0; --i)
    std::swap(cards[i], cards[static_cast<size_t>(Random::Range(0, static_cast<int>(i) + 1))]);
  std::string text;
  for (const int card : cards) text += Format("{}{},0", std::string_view(text.empty() ? "" : ";"), card);
  return text;
}

// Each edition of an event begins with nothing done and nothing claimed.
void BeginEditions(Purse& purse) {
  Json editions = purse.player.more["editions"].IsNull() ? Json::Of({}) : purse.player.more["editions"];
  std::string general;
  const std::string claimed = purse.player.records["activity"].String();
  for (const std::string_view id : Split(claimed, ",")) {
    const ActivityCondition* const row = GameCache::actConditions.Find(ToInt(id));
    const auto lists = [&](const ActivityTime& event) {
      const std::vector<int> types = ListedConditions(event);
      return row && std::ranges::count(types, row->Type) && editions[std::to_string(event.ID)].Int() == event.Num;
    };
    if (std::ranges::any_of(GameCache::actTimes, lists)) general = Added(general, id);
  }
  if (!claimed.empty() && general != claimed) {
    purse.player.records.Set("activity", general.empty() ? "0" : general);
    purse.Push(28, Json::Of({{"activity", purse.player.records["activity"]}}));
  }
  for (const ActivityTime& event : GameCache::actTimes) {
    const std::string key = std::to_string(event.ID);
    if (editions[key].Int() == event.Num) continue;
    editions.Set(key, event.Num);
    // Their tasks count from the beginning of each edition.
    if (event.Type == static_cast<int>(ActivityTimeType::任务集勋章)) purse.player.records.Set("ainfo", Json::Of({}));
    if (event.ID == RunEvent)
      EventRecord{Json::Of({{std::to_string(Run), "{}"}, {std::to_string(Cards), NewCards()}}).Text(), "0",
                  Json::Of({{std::to_string(Run), 0}}).Text()}
          .Put(purse, RunEvent);
    for (const int id : {CommonActivityData::Valentine_ID, CommonActivityData::Activity51_ID})
      if (event.ID == id) EventRecord{"{}", "0", "0;;;;"}.Put(purse, id);
    if (event.Type == static_cast<int>(ActivityTimeType::春节活动))
      for (const int id : {CommonActivityData::NyearNYF_ID, CommonActivityData::NyearTG_ID})
        EventRecord{"0", "0", ""}.Put(purse, id);
  }
  purse.player.more.Set("editions", editions);
}

const NewDay day([](Purse& purse, int days) {
  Feed(purse.game);
  BeginEditions(purse);
  // "days,?,in a row"
  const std::string login = purse.player.config["login"].String();
  const auto before = Split(login, ",");
  const int all = ToInt(before[0]) + 1, row = days == 1 && before.size() > 2 ? ToInt(before[2]) + 1 : 1;
  const std::string text = Format("{},0,{}", all, row);
  purse.Config("login", text);
  for (const char* const record : {"ainfo", "carnival"}) {
    Json counters = purse.player.records[record].IsNull() ? Json::Of({}) : purse.player.records[record];
    purse.player.records.Set(record, counters.Set("login", text));
  }
  Json today = purse.player.records["dayConfig"];
  purse.player.records.Set("dayConfig", today.Set("login", "1,0,1"));
  EventRecord noon = EventRecord::Of(purse.player, CommonActivityData::Valentine_ID);
  Json counters = Json::Parse(noon.candraw).value_or(Json::Of({}));
  noon.candraw = counters.Set("login", text).Text();
  noon.Put(purse, CommonActivityData::Valentine_ID);
  purse.Count("loginDays");
});

// What fights bring for events, beside what they count.
const AfterFight finds([](Purse& purse, const FightReport& report) {
  constexpr int Spray = 19, Medal = 18, CardTicket = 70053, RedPaper = 70060, FirstDish = 70061, Dishes = 6;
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
  if (RunningEvent(ActivityTimeType::长线活动) && Random::Value() < ClueOdds)
    purse.Give(Clues[Random::Range(0, static_cast<int>(std::size(Clues)))], 1);
  if (RunningEvent(ActivityTimeType::春节活动)) {
    purse.Give(FirstDish + Random::Range(0, Dishes), 2);
    purse.Give(RedPaper, 1);
  }
});

// The run's tasks count by day: what was done today.
const OnCount run([](Purse& purse, const Counted&) {
  EventRecord record = EventRecord::Of(purse.player, RunEvent);
  Json state = Json::Parse(record.candraw).value_or(Json::Of({}));
  Json days = Json::Parse(state[std::to_string(Run)].String()).value_or(Json::Of({}));
  const Json before = days;
  const Json& today = purse.player.records["dayConfig"];
  for (const ActivityCondition& row : GameCache::actConditions) {
    if (row.Type != Run || row.SubType != DayOfRun()) continue;
    const std::string key = row.Param.substr(0, row.Param.rfind(','));
    const auto fields = Split(key, ",");
    constexpr std::pair<int, const char*> Counters[] = {{10, "modelNum"}, {14, "modelKill"}, {16, "modelVic"}};
    for (const auto& [kind, counter] : Counters)
      if (ToInt(fields[0]) == kind && fields.size() > 1)
        days.Set(Format("a{}_{}", key, row.SubType), CounterOf(today[counter].String(), fields[1]));
  }
  if (days == before) return;
  state.Set(std::to_string(Run), days.Text());
  record.candraw = state.Text();
  record.Put(purse, RunEvent);
});

// Claims

void ClaimTask(Game& game, Link& link, const Json& request) {
  game.Ask(*link.player);
  const int id = request["cid"].Int();
  const ActivityCondition* const row = GameCache::actConditions.Find(id);
  const ActivityTime* const event = GameCache::actTimes.Find(request["tid"].Int());
  const std::vector<int> types = event ? ListedConditions(*event) : std::vector<int>();
  if (!row || !event || !Runs(*event) || !std::ranges::count(types, row->Type)) return link.Refuse("活动已经结束");
  const EventTasks tasks(event->ID, row->Type);
  if (tasks.ClaimRequest() != request["tp"].Int()) return link.Refuse("还不能领取");
  const std::vector<Goal> goals = tasks.All();
  const auto goal = std::ranges::find(goals, id, &Goal::id);
  if (goal == goals.end() || goal->Is() != ClaimState::Ready) return link.Refuse("还不能领取");
  if (row->Type == Run && row->SubType != DayOfRun()) return link.Refuse("还不能领取");

  Purse purse(game, *link.player);
  for (const RewardShowData& cost : goal->costs)
    if (!purse.Pay(cost.ItemId, cost.ItemNum)) return link.Refuse("物品不足");
  purse.Give(goal->rewards);
  if (const int record = tasks.RecordId()) {
    EventRecord state = EventRecord::Of(purse.player, record);
    state.hasdraw = Added(state.hasdraw, std::to_string(id));
    if (row->Type == Run) {
      // "+5公里"
      Json distance = Json::Parse(state.otherparam).value_or(Json::Of({}));
      const std::string key = std::to_string(Run);
      const size_t digits = row->RewardShow.find_first_of("0123456789");
      const size_t end = row->RewardShow.find_first_not_of("0123456789", digits);
      const int more = digits == std::string::npos ? 0 : ToInt(row->RewardShow.substr(digits, end - digits));
      distance.Set(key, distance[key].Int() + more);
      state.otherparam = distance.Text();
    }
    state.Put(purse, record);
  } else {
    purse.player.records.Set("activity", Added(purse.player.records["activity"].String(), std::to_string(id)));
    purse.Push(28, Json::Of({{"activity", purse.player.records["activity"]}}));
  }
  purse.Keep(Purse::Shown);
  link.Done();
}
const Answer general(Activities, 1, ClaimTask), carnival(Activities, 2, ClaimTask), charged(Activities, 4, ClaimTask),
    noon(Activities, 13, ClaimTask), mayDay(Activities, 14, ClaimTask), childrensDay(Activities, 16, ClaimTask);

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

const Answer runStage(Activities, 17, [](Game& game, Link& link, const Json& request) {
  game.Ask(*link.player);
  const std::vector<Goal> stages = RunStages(RunEvent, Run);
  const auto stage = std::ranges::find(stages, request["index"].Int(), &Goal::id);
  if (stage == stages.end() || stage->Is() != ClaimState::Ready) return link.Refuse("还不能领取");
  Purse purse(game, *link.player);
  purse.Give(stage->rewards);
  EventRecord state = EventRecord::Of(purse.player, RunEvent);
  state.hasdraw = Added(state.hasdraw, Format("{}_{}", Run, stage->id));
  state.Put(purse, RunEvent);
  purse.Keep(Purse::Shown);
  link.Done();
});

const Answer turnCard(Activities, 15, [](Game& game, Link& link, const Json& request) {
  constexpr int CardTicket = 70053;
  game.Ask(*link.player);
  Purse purse(game, *link.player);
  EventRecord record = EventRecord::Of(purse.player, RunEvent);
  Json state = Json::Parse(record.candraw).value_or(Json::Of({}));
  const std::string key = std::to_string(Cards), list = state[key].String();
  std::vector<std::string> cards;
  for (const std::string_view card : Split(list, ";")) cards.emplace_back(card);
  const int index = request["index"].Int(-1);
  if (index < 0 || index >= static_cast<int>(cards.size()) || !cards[static_cast<size_t>(index)].ends_with(",0"))
    return link.Refuse("这张牌已经翻开了");
  if (!purse.Pay(CardTicket, 1)) return link.Refuse("翻牌券不足");
  std::string& card = cards[static_cast<size_t>(index)];
  card.back() = '1';
  state.Set(key, Join(cards, ";"));
  record.candraw = state.Text();
  record.Put(purse, RunEvent);
  purse.Keep();
  link.Done();
});

// A made-up crowd of them, that grows with the day.
const Answer payers(Activities, 11, [](Game&, Link& link, const Json&) {
  constexpr int64_t HalfAnHour = 1800000;
  link.Reply(Json::Of({{"succ", 1}, {"chargeNum", 120 + Now() / HalfAnHour % 48}}));
});

// Days in a row on which somebody recharged: "days,last day".
const Recharged recharged([](Purse& purse, const Recharge& pack) {
  EventRecord record = EventRecord::Of(purse.player, CommonActivityData::Activity51_ID);
  Json counters = Json::Parse(record.candraw).value_or(Json::Of({}));
  const std::string old = counters["a82"].String();
  const auto before = Split(old, ",");
  const int today = purse.player.more["day"].Int(), last = before.size() > 1 ? ToInt(before[1]) : 0;
  if (last != today) counters.Set("a82", Format("{},{}", last == today - 1 ? ToInt(before[0]) + 1 : 1, today));
  record.candraw = counters.Text();
  record.Put(purse, CommonActivityData::Activity51_ID);
});

}  // namespace

}  // namespace host
