// Of the New Year's event: recharging together, and lucky money. Its dinner and red packets have files of their own.
#include "host/NewYear.h"

#include "core/TimeAction.h"
#include "data/CommonActivityData.h"
#include "data/EventTimes.h"
#include "data/GameCache.h"
#include "data/ShopRows.h"
#include "events/newyear/NewYear.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Purse.h"
#include "host/Records.h"
#include "host/Shops.h"
#include "host/Subject.h"

namespace host {

// It sends the refusal itself, so a caller that gets false returns without another reply.
bool IsNewYear(Link& link) {
  if (RunningEvent(ActivityTimeType::春节活动)) return true;
  link.Refuse("活动已经结束");
  return false;
}

namespace {

// Recharging together

int Payers(Game& game) {
  constexpr int AtFirst = 8;
  constexpr auto EachNext = std::chrono::minutes(20);
  const ActivityTime* const event = RunningEvent(ActivityTimeType::春节活动);
  const auto start = event ? TimeAction::Parse(event->StartTime) : std::nullopt;
  int payers = AtFirst;
  // One more for each full 20 minutes: two hours after the start, with 3 players who have paid,
  // the sum is 8 + 6 + 3 = 17. Without a running event or a readable start this part is left out.
  if (start) payers += static_cast<int>((TimeAction::GetCurSysTime() - *start) / EachNext);
  for (const auto& [account, player] : game.host.state.All())
    payers += ToInt(EventRecord::Of(*player, CommonActivityData::NyearTG_ID).candraw) > 0;
  return payers;
}

const Answer payers(NewYear, 2, [](Game& game, Link& link, const Json&) {
  game.Ask(*link.player);
  link.Reply(Json::Of({{"succ", 1}, {"rn", Payers(game)}}));
});

const Answer groupReward(NewYear, 5, [](Game& game, Link& link, const Json& request) {
  game.Ask(*link.player);
  if (!IsNewYear(link)) return;
  const int id = request["cid"].Int();
  const ActivityCondition* const row = GameCache::actConditions.Find(id);
  // The goals are worked out anew from the present number of payers; the request only names one.
  // An unknown id leaves the list empty and is refused below.
  const std::vector<Goal> goals = row ? GroupGoals(row->SubType, Payers(game)) : std::vector<Goal>();
  const auto goal = std::ranges::find(goals, id, &Goal::id);
  if (goal == goals.end() || goal->Is() != ClaimState::Ready) return link.Refuse("还不能领取");
  Purse purse(game, *link.player);
  purse.Give(goal->rewards);
  EventRecord record = EventRecord::Of(purse.player, CommonActivityData::NyearTG_ID);
  record.hasdraw = Added(record.hasdraw, std::to_string(id));
  record.Put(purse, CommonActivityData::NyearTG_ID);
  purse.Keep(Purse::Shown);
  link.Done();
});

// Sums up pack.num over the player's recharges. Payers only looks whether the sum is above 0, so
// somebody who pays twice still counts once.
const Recharged recharged([](Purse& purse, const Recharge& pack) {
  EventRecord record = EventRecord::Of(purse.player, CommonActivityData::NyearTG_ID);
  record.candraw = std::to_string(ToInt(record.candraw) + pack.num);
  record.Put(purse, CommonActivityData::NyearTG_ID);
});

// Lucky money: what each day's diamonds were, the newest first.

void CountSpent(Purse& purse, int diamonds) {
  // Keeps at most two entries of "time,spent". With 20 more diamonds on the same day, "D2
  // 10:00,30;D1 09:00,50" becomes "D2 11:00,50;D1 09:00,50". The first call on the next day puts a
  // new entry in front, and that of D1 falls away.
  EventRecord record = EventRecord::Of(purse.player, CommonActivityData::NyearYSQ_ID);
  const std::string now = TimeText(Now() / 1000), today = now.substr(0, now.find(' '));
  // The entries are views into this copy, as candraw itself is overwritten before the older entry
  // is taken over.
  const std::string before = record.candraw;
  const auto entries = Split(before, ";");
  const bool same = entries[0].starts_with(today);
  const auto newest = Split(entries[0], ",");
  const int spent = diamonds + (same && newest.size() > 1 ? ToInt(newest[1]) : 0);
  record.candraw = Format("{},{}", now, spent);
  // Today's entry is replaced, so the one behind it is kept; if today had none yet, the newest is.
  const size_t yesterday = same ? 1 : 0;
  if (yesterday < entries.size() && !entries[yesterday].empty())
    record.candraw += ";" + std::string(entries[yesterday]);
  // A new day opens the claim again, which luckyMoney closes with "1".
  if (!same) record.hasdraw = "0";
  record.Put(purse, CommonActivityData::NyearYSQ_ID);
}

const OnCount spent([](Purse& purse, const Counted& counted) {
  if (counted.key == "cost" && counted.what == "2") CountSpent(purse, counted.by);
});
// Adds nothing, but gives a day without spending its own entry, so that the sum of the day before
// moves to second place.
const NewDay saved([](Purse& purse, int) { CountSpent(purse, 0); });

const Answer luckyMoney(NewYear, 7, [](Game& game, Link& link, const Json&) {
  game.Ask(*link.player);
  if (!IsNewYear(link)) return;
  const LuckyMoney money = LuckyMoney::Now();
  if (money.claimed || money.yesterday < 1) return link.Refuse("昨日没有可领取的压岁钱哦");
  Purse purse(game, *link.player);
  purse.Give(Diamonds, money.yesterday);
  EventRecord record = EventRecord::Of(purse.player, CommonActivityData::NyearYSQ_ID);
  record.hasdraw = "1";
  record.Put(purse, CommonActivityData::NyearYSQ_ID);
  purse.Keep(Purse::Shown);
  link.Done();
});

}  // namespace

}  // namespace host
