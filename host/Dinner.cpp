// The New Year's dinner, which all cook together. Made-up neighbours bring something all the time.
#include "data/CommonActivityData.h"
#include "data/EventTimes.h"
#include "events/newyear/NewYear.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/NewYear.h"
#include "host/Purse.h"
#include "host/Records.h"
#include "host/Subject.h"

namespace host {

namespace {

// Tells one year's dinner from the next; 0 while no such event runs.
int Edition() {
  const ActivityTime* const event = RunningEvent(ActivityTimeType::春节活动);
  return event ? event->Num : 0;
}

// Brings the shared dinner up to the present whenever somebody asks, so no timer is needed. It
// returns "step,there", the text that Dinner::Of reads.
std::string Schedule(Game& game) {
  constexpr int64_t SecondsForOne = 15;
  const Json& kept = game.host.state.Shared("dinner");
  const int64_t now = Now() / 1000;
  int step = 1, there = 0;
  int64_t since = now;
  // A state from another edition is ignored, and the dinner starts again at step 1 with nothing
  // there.
  if (kept["edition"].Int() == Edition())
    step = kept["step"].Int(), there = kept["there"].Int(), since = kept["since"].Long();
  // Neighbours bring one thing every 15 seconds. After 40 seconds that makes 2, and since moves on
  // by 30, so the other 10 seconds count towards the next. One call adds at most 1000, and the
  // rest of a longer pause is dropped.
  const int64_t more = (now - since) / SecondsForOne;
  there += static_cast<int>(std::min<int64_t>(more, 1000));
  since += more * SecondsForOne;
  const Dinner dinner = Dinner::Of(Format("{},{}", step, there));
  // What is too much for one dish goes to the next: 130 there with a total of 100 leaves 30 for
  // the following step. Steps count from 1, hence the index step - 1.
  while (step < static_cast<int>(dinner.dishes.size()) && there >= dinner.dishes[static_cast<size_t>(step) - 1].total)
    there -= dinner.dishes[static_cast<size_t>(step++) - 1].total;
  // At the last step nothing more is gathered.
  if (step >= static_cast<int>(dinner.dishes.size())) there = 0;
  const Json state = Json::Of({{"edition", Edition()}, {"step", step}, {"there", there}, {"since", since}});
  // Within the same 15 seconds nothing changes, and nothing is written.
  if (!(state == kept)) game.host.state.Share("dinner", state);
  return Format("{},{}", step, there);
}

const Answer schedule(NewYear, 1, [](Game& game, Link& link, const Json&) {
  game.Ask(*link.player);
  link.Reply(Json::Of({{"succ", 1}, {"schedule", Schedule(game)}}));
});

const Answer submit(NewYear, 3, [](Game& game, Link& link, const Json& request) {
  game.Ask(*link.player);
  if (!IsNewYear(link)) return;
  const Dinner dinner = Dinner::Of(Schedule(game));
  const Dinner::Dish* const dish = dinner.Now();
  if (!dish || dish->condition != request["cid"].Int() || dinner.Missing() == 0) return link.Refuse("这道菜已经做好了");
  // Takes no more than the dish still needs: of 50 offered with 20 missing, 20 are paid.
  const int amount = std::min(request["fNum"].Int(), dinner.Missing());
  if (amount < 1) return link.Refuse("请选择数量");
  Purse purse(game, *link.player);
  if (!purse.Pay(dish->ingredient, amount)) return link.Refuse("当前道具数量不足");
  EventRecord record = EventRecord::Of(purse.player, CommonActivityData::NyearNYF_ID);
  // The entry of this step is written anew in front and the others follow: 3 more for step 2 turn
  // "2,5;1,8" into "2,8;1,8". The comma in the prefix keeps step 1 from matching "10,".
  std::string mine = Format("{},{}", dish->step, dish->mine + amount);
  for (const std::string_view entry : Split(record.candraw, ";"))
    if (!entry.empty() && !entry.starts_with(Format("{},", dish->step))) mine += ";" + std::string(entry);
  record.candraw = mine;
  record.Put(purse, CommonActivityData::NyearNYF_ID);
  purse.Keep();
  // Read again after Schedule has brought it up to date. If the dish is now complete, the next
  // call of Schedule moves on to the following step.
  Json state = game.host.state.Shared("dinner");
  game.host.state.Share("dinner", state.Set("there", state["there"].Int() + amount));
  link.Done();
});

const Answer dinnerGift(NewYear, 4, [](Game& game, Link& link, const Json& request) {
  game.Ask(*link.player);
  if (!IsNewYear(link)) return;
  const Dinner dinner = Dinner::Of(Schedule(game));
  const Dinner::Dish* const gift = dinner.Gift();
  if (!gift || gift->condition != request["cid"].Int()) return link.Refuse("还不能领取");
  Purse purse(game, *link.player);
  purse.Give(gift->gift);
  EventRecord record = EventRecord::Of(purse.player, CommonActivityData::NyearNYF_ID);
  // The gift is noted by its condition, together with giving it.
  record.hasdraw = Added(record.hasdraw, std::to_string(gift->condition));
  record.Put(purse, CommonActivityData::NyearNYF_ID);
  purse.Keep(Purse::Shown);
  link.Done();
});

const Answer leftovers(NewYear, 6, [](Game& game, Link& link, const Json&) {
  constexpr int Gold = 1, ForEach = 100;
  game.Ask(*link.player);
  const std::vector<RewardShowData> left = Dinner::Of(Schedule(game)).Leftovers();
  if (left.empty()) return link.Refuse("没有可以兑换的食材");
  Purse purse(game, *link.player);
  // Each ingredient is sold whole or not at all: 3 of one bring 300 gold. One that can't be paid
  // is skipped and gives nothing.
  for (const RewardShowData& item : left)
    if (purse.Pay(item.ItemId, item.ItemNum)) purse.Give(Gold, item.ItemNum * ForEach);
  purse.Keep(Purse::Shown);
  link.Done();
});

}  // namespace

}  // namespace host
