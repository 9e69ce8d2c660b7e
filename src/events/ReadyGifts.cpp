/*
 * Gathers what can be claimed right now as a list of calls and sends nothing itself: a gift is
 * taken when the caller runs its entry. ReadyGifts starts from NearGoals::Ready and adds goals,
 * events, badge levels, the online gift and sign-ins; its own goals and the events count only when
 * their function is open. Entries hold copies of the ids, so they outlive the lists they were made
 * from.
 */
#include "events/ReadyGifts.h"

#include "core/GameCache.h"
#include "data/BadgeState.h"
#include "data/EventTimes.h"
#include "data/FunctionOpenData.h"
#include "events/EventTasks.h"
#include "events/NearGoals.h"
#include "events/OnlineGift.h"
#include "events/daily/SignIns.h"
#include "net/FightLinkUtil.h"
#include "net/ServerAPI.h"

void TakeLevelGift(int id) {
  constexpr int LevelGift = 4, OfLevels = 1;
  FightLinkUtil::Send("GetReward", Json::Of({{"tp", LevelGift}, {"type", OfLevels}, {"id", id}}), [](const Reply&) {});
}

static void AddEvents(std::vector<std::function<void()>>& ready) {
  // The tasks go into the entry by value, as the EventTasks handed in are temporaries.
  const auto add = [&ready](const EventTasks& tasks) {
    for (const Goal& goal : tasks.All())
      if (goal.Is() == ClaimState::Ready && goal.costs.empty())
        ready.push_back([tasks, id = goal.id] { tasks.Claim(id); });
  };
  // Those of these kinds have days or games of their own.
  constexpr ActivityTimeType Others[] = {ActivityTimeType::嘉年华活动, ActivityTimeType::六一节活动};
  for (const ActivityTime& event : GameCache::actTimes) {
    const bool isOther = std::ranges::count(Others, static_cast<ActivityTimeType>(event.Type));
    if (isOther || !Runs(event) || !event.Subactivity.starts_with("1;")) continue;
    for (const int kind : ListedConditions(event)) add(EventTasks(event.ID, kind));
  }
  const Carnival carnival = Carnival::Now();
  // Today counts too: with today at 2, the days 0, 1 and 2 are added, so earlier days are still
  // offered and later ones are not.
  for (size_t day = 0; day < carnival.days.size() && day <= static_cast<size_t>(carnival.today); ++day)
    add(EventTasks(carnival.event, carnival.days[day]));
}

std::vector<std::function<void()>> ReadyGifts() {
  std::vector<std::function<void()>> ready = NearGoals::Ready();
  const auto add = [&ready](FunctionType function, const std::vector<Goal>& goals, const auto& claim) {
    if (!FunctionOpenData::IsEnoughToOpenFun(function)) return;
    for (const Goal& goal : goals)
      if (goal.Is() == ClaimState::Ready) ready.push_back([claim, id = goal.id] { claim(id); });
  };
  for (const int boxes : {10, 11})  // of the day, of the week
    add(FunctionType::每日任务, RewardGoals(boxes), [boxes](int id) { ServerAPI::RewardOP(boxes, id); });
  add(FunctionType::活动, LevelGifts(), TakeLevelGift);
  constexpr int Levels = 2, Steps = 4, Pass = 8;  // of the rewards' table, and of the claim
  const auto reward = [](int family) { return [family](int id) { ServerAPI::RewardOP(family, id); }; };
  // Families 2 and 4 are offered only while this event runs; 8 doesn't depend on it.
  if (RunningEvent(ActivityTimeType::开服冲级冲阶赛)) {
    add(FunctionType::活动, RewardGoals(Levels), reward(Levels));
    add(FunctionType::战阶, RewardGoals(Steps), reward(Steps));
  }
  add(FunctionType::战阶, RewardGoals(Pass), reward(Pass));
  if (FunctionOpenData::IsEnoughToOpenFun(FunctionType::活动)) AddEvents(ready);
  constexpr int ClaimBadge = 5;
  const BadgeState badge = BadgeState::Now();
  // A level can give two entries, one with `free` set and one without, as each is claimed by
  // itself.
  for (const TrinketLv* const level : badge.levels)
    for (const bool free : {true, false})
      if (badge.CanClaim(*level, free))
        ready.push_back([id = level->id, free] { ServerAPI::ActivityOPTrinket(ClaimBadge, id, free); });
  if (GameCache::ActiveOnlineTimeLocal && OnlineGift::SecondsLeft() == 0)
    ready.push_back([] { OnlineGift::Claim([](const Reply&) {}); });
  // One entry stands for all the sign-ins that wait.
  if (SignIns::Any()) ready.push_back(SignIns::TakeAll);
  return ready;
}
