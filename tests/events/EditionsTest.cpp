// Events come again: what ends with each edition, what stays for life, and that a client which runs on hears of it.
#include "core/LiveForEver.h"
#include "core/SystemTime.h"
#include "data/EventTimes.h"
#include "data/GameCache.h"
#include "data/Role.h"
#include "events/EventTasks.h"
#include "net/ServerAPI.h"
#include "net/ZOBRSDKManager.h"
#include "tests/net/GuestTest.h"

namespace {

struct Case {
  const char* name;
  std::vector<Goal> (*goals)();
  int request, event;  // of 27; request 0: a family of rewards, its number in `event`
  ClaimState later;    // in the next edition
};
const Case Cases[] = {
    {"recharged on so many days", [] { return EventTasks(10, 503).All(); }, 14, 10, ClaimState::Going},
    {"first payment", [] { return EventTasks(17, 401).All(); }, 4, 17, ClaimState::Claimed},
    {"carnival", [] { return EventTasks(16, 301).All(); }, 2, 16, ClaimState::Claimed},
    {"reached in a race", [] { return RewardGoals(2); }, 0, 2, ClaimState::Claimed},
};

class EditionsTest : public GuestTest {
 protected:
  static const Goal* Find(const std::vector<Goal>& goals, ClaimState state) {
    const auto found = std::ranges::find(goals, state, &Goal::Is);
    return found == goals.end() ? nullptr : &*found;
  }
  // Until the client's clock says so, and the day's news is there.
  bool PassDays(int days) {
    const int64_t before = SystemTime::syncTimeSecond();
    host.Rule("clock", Format("days:{}", days));
    return RunUntil([&] { return SystemTime::syncTimeSecond() > before + (days - 1) * 24 * 3600; }) &&
           RunUntil([] { return RunningEvent(ActivityTimeType::战阶赛) != nullptr; });
  }
};

TEST_F(EditionsTest, WhatEndsAndWhatStays) {
  host.Rule("1:0", "level:20");
  ASSERT_TRUE(Play());
  ZOBRSDKManager::Instance->Recharge("kelo_gold_30");
  ASSERT_TRUE(RunUntil([] { return GameCache::GameUserInfo->roleSocial->buy > 0; }));
  std::vector<int> claimed;
  for (const Case& claim : Cases) {
    SCOPED_TRACE(claim.name);
    ASSERT_TRUE(RunUntil([&] { return Find(claim.goals(), ClaimState::Ready) != nullptr; }));
    claimed.push_back(Find(claim.goals(), ClaimState::Ready)->id);
    if (claim.request)
      ServerAPI::ActivityOP(claim.request, claim.event, claimed.back());
    else
      ServerAPI::RewardOP(claim.event, claimed.back());
    EXPECT_TRUE(RunUntil([&] { return Find(claim.goals(), ClaimState::Claimed) != nullptr; }));
  }
  ASSERT_TRUE(PassDays(31));
  for (size_t i = 0; i < claimed.size(); ++i) {
    const std::vector<Goal> goals = Cases[i].goals();
    EXPECT_EQ(std::ranges::find(goals, claimed[i], &Goal::id)->Is(), Cases[i].later) << Cases[i].name;
  }
  EXPECT_EQ(DayTasks()[0].Is(), ClaimState::Ready) << "being there counts for the new day";
}

}  // namespace
