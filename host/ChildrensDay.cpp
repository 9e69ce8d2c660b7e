/*
 * Keeps a player's progress in one EventRecord: candraw is a JSON object with texts under 602 and
 * 603, and otherparam holds a distance under 602. BeginChildrensDay has to write that record
 * first, or turnCard finds no card to turn. After that, counted copies the day's counters into it,
 * RunOn adds the kilometres of a task, and the two Answers give a stage's rewards or turn a card
 * over. IsForAnotherDay and counted both go by Today, so tasks and counters change days together.
 */
#include "host/ChildrensDay.h"

#include "core/TimeAction.h"
#include "data/EventTimes.h"
#include "data/GameCache.h"
#include "data/ShopRows.h"
#include "engine/base/random.h"
#include "events/EventTasks.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Purse.h"
#include "host/Records.h"
#include "host/Subject.h"

namespace host {

namespace {

constexpr int Activities = 27, Event = 15, Run = 602, Cards = 603;

// Days count from 1, and both times are cut to whole days first: a start on the 5th at 10:00 and a
// call on the 7th at 09:00 give 3. Before the day of the start it is 0 or less; without a readable
// start time it is 1.
int Today() {
  const ActivityTime* const event = GameCache::actTimes.Find(Event);
  const auto start = event ? TimeAction::Parse(event->StartTime) : std::nullopt;
  if (!start) return 1;
  return static_cast<int>((std::chrono::floor<std::chrono::days>(TimeAction::GetCurSysTime()) -
                           std::chrono::floor<std::chrono::days>(*start))
                              .count()) +
         1;
}

std::string NewCards() {
  constexpr int Pictures = 12;
  std::vector<int> cards;
  for (int i = 0; i < 2 * Pictures; ++i) cards.push_back(i % Pictures);
  // Shuffles from the end; each card changes places with one at or before it, so every picture
  // still lies there exactly twice.
  for (size_t i = cards.size() - 1; i > 0; --i)
    std::swap(cards[i], cards[static_cast<size_t>(Random::Range(0, static_cast<int>(i) + 1))]);
  std::string text;
  for (const int card : cards) text += Format("{}{},0", std::string_view(text.empty() ? "" : ";"), card);
  return text;
}

// The run's tasks count by day: what was done today.
const OnCount counted([](Purse& purse, const Counted&) {
  EventRecord record = EventRecord::Of(purse.player, Event);
  Json state = Json::Parse(record.candraw).value_or(Json::Of({}));
  // The days are JSON kept as text inside JSON, so they are parsed twice here and turned back into
  // text twice below.
  Json days = Json::Parse(state[std::to_string(Run)].String()).value_or(Json::Of({}));
  const Json before = days;
  const Json& today = purse.player.records["dayConfig"];
  for (const ActivityCondition& row : GameCache::actConditions) {
    if (row.Type != Run || row.SubType != Today()) continue;
    // Drops the last field of Param: "10,101,3" on day 2 gives the key "10,101" and the entry
    // "a10,101_2". The counter's value is copied, not added, so running this again does no harm.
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
  record.Put(purse, Event);
});

const Answer claimStage(Activities, 17, [](Game& game, Link& link, const Json& request) {
  game.Ask(*link.player);
  const std::vector<Goal> stages = RunStages(Event, Run);
  const auto stage = std::ranges::find(stages, request["index"].Int(), &Goal::id);
  if (stage == stages.end() || stage->Is() != ClaimState::Ready) return link.Refuse("还不能领取");
  Purse purse(game, *link.player);
  purse.Give(stage->rewards);
  EventRecord state = EventRecord::Of(purse.player, Event);
  // Stage 3 is noted as "602_3", in the same step as its rewards.
  state.hasdraw = Added(state.hasdraw, Format("{}_{}", Run, stage->id));
  state.Put(purse, Event);
  purse.Keep(Purse::Shown);
  link.Done();
});

const Answer turnCard(Activities, 15, [](Game& game, Link& link, const Json& request) {
  constexpr int CardTicket = 70053;
  game.Ask(*link.player);
  Purse purse(game, *link.player);
  EventRecord record = EventRecord::Of(purse.player, Event);
  Json state = Json::Parse(record.candraw).value_or(Json::Of({}));
  const std::string key = std::to_string(Cards), list = state[key].String();
  std::vector<std::string> cards;
  for (const std::string_view card : Split(list, ";")) cards.emplace_back(card);
  // A missing index becomes -1 and is refused, instead of turning card 0.
  const int index = request["index"].Int(-1);
  if (index < 0 || index >= static_cast<int>(cards.size()) || !cards[static_cast<size_t>(index)].ends_with(",0"))
    return link.Refuse("这张牌已经翻开了");
  // Paid after the card has been checked, so a wrong index costs no ticket.
  if (!purse.Pay(CardTicket, 1)) return link.Refuse("翻牌券不足");
  std::string& card = cards[static_cast<size_t>(index)];
  // The state is the last character: "7,0" becomes "7,1".
  card.back() = '1';
  state.Set(key, Join(cards, ";"));
  record.candraw = state.Text();
  record.Put(purse, Event);
  purse.Keep();
  link.Done();
});

}  // namespace

void BeginChildrensDay(Purse& purse) {
  const std::string run = std::to_string(Run), cards = std::to_string(Cards);
  // The run's entry is the text "{}", not an object, because counted parses it out of a string.
  EventRecord{Json::Of({{run, "{}"}, {cards, NewCards()}}).Text(), "0", Json::Of({{run, 0}}).Text()}.Put(purse, Event);
}

bool IsForAnotherDay(const ActivityCondition& task) { return task.Type == Run && task.SubType != Today(); }

void RunOn(EventRecord& record, const ActivityCondition& task) {
  if (task.Type != Run) return;
  // "+5公里"
  const std::string& text = task.RewardShow;
  // "+5公里" has its digits from 1 to 2, which gives 5. A text without digits adds 0.
  const size_t digits = text.find_first_of("0123456789"), end = text.find_first_not_of("0123456789", digits);
  const int more = digits == std::string::npos ? 0 : ToInt(text.substr(digits, end - digits));
  Json distance = Json::Parse(record.otherparam).value_or(Json::Of({}));
  const std::string key = std::to_string(Run);
  record.otherparam = distance.Set(key, distance[key].Int() + more).Text();
}

}  // namespace host
