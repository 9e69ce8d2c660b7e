/*
 * Checks how goals are worked out from the player's stored texts and the loaded tables: current
 * value, aim and state for rewards, tasks, stages and lucky money, and which events run. The tests
 * write progress and claims into the player, call the list functions and compare the result, often
 * as a text made by Told. The fixture sets level 20 and feeds the events, so the expected numbers
 * depend on its values too.
 */
#include "events/Goals.h"

#include "data/EventTimes.h"
#include "data/GameCache.h"
#include "data/RewardRows.h"
#include "data/Role.h"
#include "events/EventTasks.h"
#include "events/newyear/NewYear.h"
#include "tests/events/EventsFixture.h"

namespace {

using testing::ElementsAre;

// "20 ready, 50 going": how each goal stands.
std::string Told(const std::vector<Goal>& goals) {
  // Indexed by the value of ClaimState, so the order here must follow the enum.
  constexpr const char* States[] = {"going", "ready", "claimed"};
  std::string text;
  for (const Goal& goal : goals)
    text += Format("{}{} {}/{} {}", std::string_view(text.empty() ? "" : ", "), goal.id, goal.now, goal.aim,
                   std::string_view(States[static_cast<int>(goal.Is())]));
  return text;
}

class GoalsTest : public EventsTest {};

TEST_F(GoalsTest, EveryFamilyOfRewards) {
  // bluntG claims goals 1 and 3 of family 2. At level 20 goals 2 and 4, with aims of 10 and 20,
  // are ready, so reaching the aim exactly is enough.
  Me().roleConfig = Json::Of({{"sign7", "3;0;1,2"}, {"step", "12"}, {"bluntG", "1,3"}, {"bluntFG", "4"}});
  Me().roleDayTask = Json::Of({{"live", "60,310"}, {"liveReward", "1"}});
  struct {
    int type, rank;
    const char* told;
  } const cases[] = {
      {2, 0, "1 20/5 claimed, 2 20/10 ready, 3 20/15 claimed, 4 20/20 ready, 5 20/25 going, 6 20/30 going"},
      {3, 0, "1 0/1 going, 2 0/1 going, 3 0/1 going, 4 0/1 claimed, 5 0/1 going, 6 0/1 going"},
      {5, 7, "1 0/1 going, 2 0/1 going, 3 0/1 going, 4 1/1 ready, 5 0/1 going, 6 0/1 going"},
      {11, 0, "5 310/300 ready, 6 310/600 going"},
  };
  for (const auto& [type, rank, told] : cases) EXPECT_EQ(Told(RewardGoals(type, rank)), told) << type;
  // Cut at 61 characters, within the fifth goal and before its state, so later goals don't matter.
  EXPECT_EQ(Told(RewardGoals(6)).substr(0, 61), "1 3/1 claimed, 2 3/2 claimed, 3 3/3 ready, 4 3/4 going, 5 3/5");
  EXPECT_EQ(RewardGoals(8)[0].Is(), ClaimState::Ready) << "12 in the list is not 1 or 2";
  EXPECT_TRUE(RewardGoals(99).empty());
  GameCache::Reward.Clear();
  // The part behind # is the one that counts, with its 7, and of 1001:1002 the second id goes to
  // sex 2. The x in the first part doesn't disturb the result.
  GameCache::Reward.Add({.ID = 1, .Type = 2, .Rewardinfo = "1001:1002,1,0;2,20,x#1001:1002,1,7"});
  Me().roleInfo->sex = 2;
  EXPECT_EQ(RewardGoals(2)[0].rewards, std::vector<RewardShowData>({{1002, 1, 7}}));
}

TEST_F(GoalsTest, TasksOfDaysAndLevels) {
  Me().dayConfig = Json::Of({{"login", "1,0,1"}, {"modelNum", "-1,2"}});
  Me().roleDayTask = Json::Of({{"task", "1"}});
  std::vector<Goal> tasks = DayTasks();
  SortTaskGrade(tasks);
  EXPECT_EQ(tasks.front().id, 2) << "reached, not claimed";
  EXPECT_EQ(tasks.back().id, 1) << "claimed";
  Me().LeevelMapDataList[1].RefreshData(1, std::string(R"({"modelNum":"-1,1","modelKill":"-1,2"})"), std::string("10"),
                                        std::nullopt);
  EXPECT_EQ(Told(LevelTasks(1)), "10 1/1 claimed, 11 2/3 going, 12 0/1 going");
  EXPECT_TRUE(LevelTasks(9999).empty());
}

// Each kind of panel has its progress and its claims elsewhere, whatever event lists it.
TEST_F(GoalsTest, TasksOfEvents) {
  Own(18, 40), Own(7, 1);
  Me().ainfo = Json::Of({{"modelNum", "-1,3"}});
  // Claims of different panels lie in different places: 10402 here, 50201 in record 10 below,
  // which counts for kind 502 under event 4 as well as 10.
  Me().roleActivity = "10402";
  Record(8, R"({"login":"5,0,3","friendFight":"-1,4"})", "10502");
  Record(10, R"({"props":"19,35","a81":"120"})", "50101,50201");
  Record(15, R"({"602":"{\"a10,1_1\":1}","603":"1,1;1,1;2,1;3,0"})", "602_0", R"({"602":35})");
  struct {
    int event, type, subType;
    const char* told;
  } const cases[] = {
      {4, 101, 0, "10101 3/3 ready, 10102 0/10 going, 10103 0/1 going"},
      {7, 104, 0, "10401 40/10 ready, 10402 40/30 claimed, 10403 40/60 going"},
      {11, 110, 0, "11001 1/2 going, 11002 1/3 going, 11003 0/3 going"},
      {22, 215, 0, "21501 4/3 ready, 21502 4/10 going"},
      {10, 502, 0, "50201 120/100 claimed, 50202 120/300 going, 50203 120/500 going"},
      {4, 502, 0, "50201 120/100 claimed, 50202 120/300 going, 50203 120/500 going"},
      {15, 602, 1, "60201 1/1 ready, 60202 0/5 going"},
      {15, 603, 0, "60301 1/4 going, 60302 1/8 going, 60303 1/12 going"},
      {99, 101, 9, ""},
  };
  for (const auto& [event, type, subType, told] : cases)
    EXPECT_EQ(Told(EventTasks(event, type, subType).All()), told) << type;
  EXPECT_EQ(Told(RunStages(15, 602)), "0 35/20 claimed, 1 35/50 going");
  Me().carnival = Json::Of({{"finalRewardKey", "0"}});
  EXPECT_EQ(Told(CarnivalStages(6)), "0 6/3 claimed, 1 6/6 ready, 2 6/9 going");
}

TEST_F(GoalsTest, EventsRunByTheServersClock) {
  ASSERT_TRUE(RunningEvent(ActivityTimeType::六一节活动));
  ActivityTime past = *RunningEvent(ActivityTimeType::六一节活动);
  EXPECT_THAT(ListedConditions(past), ElementsAre(602, 603));
  // A reference into the table, so each new text takes effect at the next DoubleExperience call;
  // hours from 24 to 25 are outside any day.
  std::string& times = GameCache::actConditions.Find(21301)->Param;
  times = "61,1,2,00:00:00-23:59:59";
  EXPECT_TRUE(DoubleExperience());
  times = "61,1,2,24:00:00-25:00:00";
  EXPECT_FALSE(DoubleExperience());
  past.EndTime = past.StartTime;
  EXPECT_FALSE(Runs(past));
  // The wide comma separates like the plain one, and what is no number is left out.
  past.Subactivity = "101，x,102";
  EXPECT_THAT(ListedConditions(past), ElementsAre(101, 102));
}

// A tenth of each day's diamonds, at most 500.
TEST_F(GoalsTest, LuckyMoneyOfTwoDays) {
  // Tenths are rounded down and capped: 999 gives 99, 8000 gives 500 instead of 800. Yesterday's
  // 50 gives 5 at noon, but nothing at exactly midnight or one second earlier.
  struct {
    const char* days;
    int today, yesterday;
  } const cases[] = {
      {"", 0, 0},
      {"2021-02-11 10:00:00,999", 99, 0},
      {"2021-02-11 10:00:00,8000;2021-02-10 12:00:00,50", 500, 5},
      {"2021-02-11 10:00:00,0;2021-02-10 00:00:00,50", 0, 0},
      {"2021-02-11 10:00:00,0;2021-02-09 23:59:59,50", 0, 0},
  };
  for (const auto& [days, today, yesterday] : cases) {
    Record(5, days, "0");
    const LuckyMoney money = LuckyMoney::Now();
    EXPECT_EQ(std::pair(money.today, money.yesterday), std::pair(today, yesterday)) << days;
  }
}

}  // namespace
