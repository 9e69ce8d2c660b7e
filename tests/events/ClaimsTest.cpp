/*
 * Claims rewards against the test host and checks that each is paid once, however its reply
 * arrives. A table pairs each request with a function that lists its goals and one that asks for a
 * goal; the tests read the list, ask, run the client until the answer and the new data are in,
 * then read the list again. Goal lists are snapshots by value, so each check of progress fetches a
 * new one. Host rules have to be set before the login or request that they alter.
 */
#include "core/LiveForEver.h"
#include "core/MapAction.h"
#include "data/GameCache.h"
#include "data/Role.h"
#include "economy/GetItemUI.h"
#include "events/EventTasks.h"
#include "events/NearGoals.h"
#include "events/daily/MonthSign.h"
#include "net/FightLinkUtil.h"
#include "net/ServerAPI.h"
#include "net/ZOBRSDKManager.h"
#include "tests/net/GuestTest.h"
#include "ui/ClaimButton.h"
#include "ui/ItemFacts.h"
#include "ui/Screens.h"

namespace {

// One kind of claim. Both functions are plain pointers, so a function such as DayTasks fits as it
// is, and lambdas here must not capture anything.
struct Claim {
  // Key under which the host's rule is set; it has to name what ask sends, or the trouble would
  // hit no reply.
  const char* request;
  std::vector<Goal> (*goals)();
  void (*ask)(const Goal& goal, OnReply then);
};
constexpr int Carnival = 16, FirstRecharge = 17, MayDay = 10;
// The order matters: TheNextDay takes entries 1 and 2 by index, the RewardGoals(6) gifts and the
// day tasks, so new entries belong at the end.
const Claim Claims[] = {
    {"15:2", [] { return RewardGoals(2); },
     [](const Goal& goal, OnReply then) { ServerAPI::RewardOP(2, goal.id, then); }},
    {"15:6", [] { return RewardGoals(6); },
     [](const Goal& goal, OnReply then) { ServerAPI::RewardOP(6, goal.id, then); }},
    {"15:15", DayTasks, [](const Goal& goal, OnReply then) { ServerAPI::RewardOP(15, goal.id, then); }},
    {"27:12", [] { return LevelTasks(1); },
     [](const Goal& goal, OnReply then) { ServerAPI::ActivityOPLevel(12, goal.id, then); }},
    {"70:GetReward", LevelGifts,
     [](const Goal& goal, OnReply then) {
       FightLinkUtil::Send("GetReward", Json::Of({{"tp", 4}, {"type", 1}, {"id", goal.id}}), then);
     }},
    {"70:MonthSignIn", [] { return MonthSign::Now().days; },
     [](const Goal&, OnReply then) { FightLinkUtil::Send("MonthSignIn", Json::Of({}), then); }},
    {"70:GetVipPackage", VipGifts,
     [](const Goal& goal, OnReply then) {
       FightLinkUtil::Send("GetVipPackage", Json::Of({{"grade", goal.id}}), then);
     }},
    {"27:2", [] { return EventTasks(Carnival, 301).All(); },
     [](const Goal& goal, OnReply then) { ServerAPI::ActivityOP(2, Carnival, goal.id, then); }},
    {"27:4", [] { return EventTasks(FirstRecharge, 401).All(); },
     [](const Goal& goal, OnReply then) { EventTasks(FirstRecharge, 401).Claim(goal.id, then); }},
    {"27:14", [] { return EventTasks(MayDay, 503).All(); },
     [](const Goal& goal, OnReply then) { ServerAPI::ActivityOP(14, MayDay, goal.id, then); }},
};

class ClaimsTest : public GuestTest {
 protected:
  // What the player has of each reward.
  static std::vector<int64_t> Owned(const Goal& goal) {
    std::vector<int64_t> owned;
    for (const RewardShowData& reward : goal.rewards) owned.push_back(ItemFacts::Owned(reward.ItemId));
    return owned;
  }
  // Whether the servers agreed; nothing without an answer.
  std::optional<bool> Ask(const Claim& claim, const Goal& goal) {
    // Stays empty until the reply, so a missing answer equals neither true nor false and fails
    // either expectation of the callers.
    std::optional<bool> done;
    claim.ask(goal, {*LiveForEver::Instance, [&done](const Reply& reply) { done = static_cast<bool>(reply); }});
    RunUntil([&] { return done.has_value(); });
    return done;
  }
  // The link keeps the order: with this answer all earlier ones have come, doubled ones too.
  void HearAll() {
    bool heard = false;
    ServerAPI::SearchGameRoom("", {*LiveForEver::Instance, [&heard](const Reply&) { heard = true; }});
    EXPECT_TRUE(RunUntil([&] { return heard; }));
  }
};

// A reply may come late or twice, and a button may be pressed again: the player gets everything once, and keeps it.
TEST_F(ClaimsTest, EveryClaim) {
  host.Rule("1:0", "level:20");
  ASSERT_TRUE(Play());
  ZOBRSDKManager::Instance->Recharge("kelo_gold_30");
  // Read before the client runs on, so the whole gain falls into the wait: 2 * 300 + 15 = 615.
  const int diamonds = GameCache::GameUserInfo->roleSocial->diamond;
  ASSERT_TRUE(RunUntil([&] { return GameCache::GameUserInfo->roleSocial->diamond == diamonds + 615; }))
      << "twice 300, and 15";

  size_t number = 0;
  for (const Claim& claim : Claims) {
    SCOPED_TRACE(claim.request);
    const std::vector<Goal> goals = claim.goals();
    const auto ready = std::ranges::find(goals, ClaimState::Ready, &Goal::Is);
    if (ready == goals.end()) {
      ADD_FAILURE() << "nothing to claim";
      continue;
    }
    const std::vector<int64_t> before = Owned(*ready);
    constexpr const char* Troubles[] = {"late:0.5", "twice"};
    // Troubles alternate over the claims that had a ready goal: 0, 2, 4 get "late:0.5" and 1, 3, 5
    // get "twice". The rule must stand before Ask sends the request.
    host.Rule(claim.request, Troubles[number++ % std::size(Troubles)]);
    EXPECT_EQ(Ask(claim, *ready), true);
    // Fetches the list again, since goals keeps the old state; the lookup relies on a claimed goal
    // staying listed.
    const auto claimed = [&] {
      const std::vector<Goal> now = claim.goals();
      return std::ranges::find(now, ready->id, &Goal::id)->claimed;
    };
    EXPECT_TRUE(RunUntil(claimed));
    // Lets a doubled first reply arrive before the second request, so that it can't add items
    // after the count unnoticed.
    HearAll();
    EXPECT_EQ(Ask(claim, *ready), false) << "the second time";
    const std::vector<int64_t> after = Owned(*ready);
    // A reward of 5 must have raised the amount by exactly 5 after two requests; paid twice it
    // would be 10.
    for (size_t i = 0; i < before.size(); ++i)
      EXPECT_EQ(after[i] - before[i], ready->rewards[i].ItemNum) << ready->rewards[i].ItemId;
  }
}

// Tasks, boxes and the first week's gifts begin anew or go on.
TEST_F(ClaimsTest, TheNextDay) {
  ASSERT_TRUE(Play());
  for (const Claim& claim : {Claims[1], Claims[2]}) {
    const std::vector<Goal> goals = claim.goals();
    EXPECT_EQ(goals[0].Is(), ClaimState::Ready);
    EXPECT_EQ(goals[1].Is(), ClaimState::Going);
    EXPECT_EQ(Ask(claim, goals[0]), true);
  }
  MapAction::BackLogin();
  ASSERT_TRUE(AtLogin());
  host.Rule("1:0", "days:1");
  ASSERT_TRUE(LogInAsGuest());
  const std::vector<Goal> week = RewardGoals(6), tasks = DayTasks();
  // The week goes on from yesterday: gift 0 stays claimed and gift 1 is due, while task 0, claimed
  // yesterday too, is ready again.
  EXPECT_EQ(week[0].Is(), ClaimState::Claimed);
  EXPECT_EQ(week[1].Is(), ClaimState::Ready);
  EXPECT_EQ(week[2].Is(), ClaimState::Going);
  EXPECT_EQ(tasks[0].Is(), ClaimState::Ready);
  EXPECT_EQ(RewardGoals(10)[0].now, 0) << "liveness of the day";
}

// One press takes the gifts of all levels, and one window shows them.
TEST_F(ClaimsTest, AllOfAList) {
  host.Rule("1:0", "level:20");
  ASSERT_TRUE(Play());
  const std::vector<Goal> before = LevelGifts();
  const auto ready = std::ranges::count(before, ClaimState::Ready, &Goal::Is);
  ASSERT_GT(ready, 3);
  Screens::Open("ActivityUI");
  Ref<ClaimAll> all;
  ASSERT_TRUE(RunUntil([&] {
    all = GameCache::UIParent->GetBelow<ClaimAll>(false);
    return all && all->Object().Active();
  }));
  all->Get<UIWrapper>()->FireClick();
  EXPECT_TRUE(RunUntil([] { return !AnyReady(LevelGifts()); }));
  // Time for further windows to appear, so that a second GetItemUI would be counted.
  RunSeconds(0.5);
  EXPECT_EQ(GameCache::UIParent->AllBelow<GetItemUI>().size(), 1u);
  EXPECT_FALSE(all && all->Object().Active());
}

// Tasks bring what opens the day's chests: one press for both.
TEST_F(ClaimsTest, TheDaysTasksAndTheirChests) {
  constexpr int DayBoxes = 10;
  ASSERT_TRUE(Play());
  ServerAPI::FightOp(1, BeginFight(), "612", "480", Role::OwnId(), 3, Format("{},3,500,1,1,1,1,1", Role::OwnId()));
  ASSERT_TRUE(RunUntil([] { return DayTasks()[1].Is() == ClaimState::Ready; }));
  // No chest may be ready yet, so the chest claimed below must have been opened by the tasks of
  // the same press.
  EXPECT_FALSE(AnyReady(RewardGoals(DayBoxes)));
  Screens::Open("ActDailyTaskUI");
  Ref<ClaimAll> all;
  ASSERT_TRUE(RunUntil([&] {
    all = GameCache::UIParent->GetBelow<ClaimAll>(false);
    return all && all->Object().Active();
  }));
  all->Get<UIWrapper>()->FireClick();
  EXPECT_TRUE(RunUntil([] { return RewardGoals(DayBoxes)[0].claimed; }));
  EXPECT_EQ(DayTasks()[1].Is(), ClaimState::Claimed);
}

// What is done comes first, then what the fight moved.
TEST_F(ClaimsTest, WhatAFightBroughtNearer) {
  host.Rule("1:0", "level:20");
  ASSERT_TRUE(Play());
  Role& me = *GameCache::GameUserInfo;
  const auto texts = [] {
    std::vector<std::string> list;
    for (const NearGoals::Near& near : NearGoals::Find())
      if (near.fights || !near.left) list.push_back(Format("{} {}", near.goal.text, near.fights));
    return list;
  };
  NearGoals::Remember();
  EXPECT_TRUE(texts().empty());
  // One fight is noted after Remember: the goal of 1 is done and has 0 fights left, the goal of 3
  // needs 3 - 1 = 2 more.
  me.dayConfig.Set("modelNum", "-1,1");
  me.roleConfig.Set("add", "1,4000");  // gold isn't for fights alone
  EXPECT_EQ(texts(), (std::vector<std::string>{"参加1场战斗 0", "参加3场战斗 2"}));
}

}  // namespace
