#include "events/ReadyGifts.h"

#include "data/FunctionOpenData.h"
#include "events/NearGoals.h"
#include "events/daily/SignIns.h"
#include "net/FightLinkUtil.h"
#include "net/ServerAPI.h"

void TakeLevelGift(int id) {
  constexpr int LevelGift = 4, OfLevels = 1;
  FightLinkUtil::Send("GetReward", Json::Of({{"tp", LevelGift}, {"type", OfLevels}, {"id", id}}), [](const Reply&) {});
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
  if (SignIns::Any()) ready.push_back(SignIns::TakeAll);
  return ready;
}
