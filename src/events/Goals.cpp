/*
 * Turns rows of the reward, task, level and VIP tables into goals, joining what a row asks with
 * the role's progress and its record of claims. The lists are built anew from GameCache at a call,
 * so one that is kept goes stale after progress or a claim. Whether a goal is ready follows from
 * its claimed, now and aim, which AnyReady and SortTaskGrade read through Is().
 */
#include "events/Goals.h"

#include "data/CharacterService.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/ListedText.h"
#include "data/MapRows.h"
#include "data/RewardRows.h"
#include "data/Role.h"
#include "data/ShopRows.h"
#include "ui/UIService.h"
#include "ui/UITool.h"

namespace {

const Role& Me() { return *GameCache::GameUserInfo; }
int Level() { return Me().roleInfo->level; }
int Step() { return Me().roleInfo->step; }
int DaysLoggedIn() { return ToInt(Piece(Me().roleConfig["sign7"].String(), ";", 0)); }
// The text "live" holds the day's count first and the week's second, between commas: "40,210"
// gives 40 for Part 0 and 210 for Part 1.
template <size_t Part>
int Liveness() {
  return ToInt(Piece(Me().roleDayTask["live"].String(), ",", Part));
}

// Types 10 and 11 share one text of claims, so row IDs alone tell a day's box from a week's. In
// "sign7" piece 0 is the number of days and piece 2 the claims, which is why its part is 2.
constexpr RewardFamily Families[] = {
    {2, Level, &Role::roleConfig, "bluntG", "等级达到<color=yellow>{}</color>级即可领取"},
    {3, nullptr, &Role::roleConfig, "bluntFG", "", 0, 1},
    {4, Step, &Role::roleConfig, "bluntS", "战绩达到<color=yellow>{}</color>阶即可领取"},
    {5, nullptr, &Role::roleConfig, "bluntFS", "", 0, 2},
    {6, DaysLoggedIn, &Role::roleConfig, "sign7", "登录{}天", 2},
    {8, Step, &Role::roleConfig, "step", "达到{}阶"},
    {10, Liveness<0>, &Role::roleDayTask, "liveReward"},
    {11, Liveness<1>, &Role::roleDayTask, "liveReward"},
};

std::string RankText(int best, int worst) {
  return best <= 3 || best == worst ? Format("排行榜第<color=yellow>{}</color>名", best)
                                    : Format("排行榜第<color=yellow>{}-{}</color>名", best, worst);
}

// Taken by value, so that the chosen side can be moved out instead of copied.
std::vector<RewardShowData> OfOwnSex(SexRewards rewards) {
  return std::move(Role::Sex() == 1 ? rewards.man : rewards.woman);
}

// Where each element has two sides of its own.
std::vector<RewardShowData> OfOwnSex(const std::string& text) {
  RewardData reward(text);
  // The side has to be chosen by sex before mData is read; entries without a positive ID are
  // dropped.
  reward.SetRewardList(Role::Sex());
  std::vector<RewardShowData> list;
  for (const RewardStruct& item : reward.mData)
    if (item.ID > 0) list.push_back({item.ID, item.Num, item.Day});
  return list;
}

// Races give a man and a woman different items by "1001:1002,1,0", too; what is no number counts as 0.
std::vector<RewardShowData> OfRace(const std::string& text) {
  const auto ofSex = [](std::string_view both, std::string_view between) {
    const auto sides = Split(both, between);
    // Sex 1 takes the first side, others the second. Text without the separator has one side,
    // which then serves both.
    return sides[sides.size() > 1 && Role::Sex() != 1 ? 1 : 0];
  };
  std::vector<RewardShowData> list;
  // For a woman "1001:1002,1,0" has no "#" and stays whole; its first field then gives item 1002,
  // with number 1 and 0 days.
  for (const std::string_view piece : Split(ofSex(text, "#"), ";"))
    if (const int id = ToInt(ofSex(Split(piece, ",")[0], ":")); id > 0)
      list.push_back({id, NumberAt(piece, 1), NumberAt(piece, 2)});
  return list;
}

// Progress and aim are both read from the same condition; `data` tells GetConditionCurNum which
// counters to look at.
Goal FromCondition(int id, const std::string& text, const std::string& condition, int data,
                   const std::string& claimed) {
  return {.id = id,
          .now = UITool::GetConditionCurNum(condition, data),
          .aim = UITool::GetConditionTargetNum(condition),
          .claimed = RoleInfo::Holds(claimed, id),
          .text = text,
          .condition = condition};
}

}  // namespace

const RewardFamily* RewardFamily::Of(int type) {
  const auto family = std::ranges::find(Families, type, &RewardFamily::type);
  return family == std::end(Families) ? nullptr : family;
}

std::vector<Goal> RewardGoals(int type, int rank) {
  constexpr int FirstRace = 2, LastRace = 5, StepGifts = 8, DayBoxes = 10, WeekBoxes = 11;
  const RewardFamily* const family = RewardFamily::Of(type);
  const RewardTable::Rows* const rows = GameCache::Reward.Find(type);
  std::vector<Goal> goals;
  if (!family || !rows) return goals;
  // The family names the role's record, the key in it and the piece between semicolons, so one
  // line reads the claims of all families.
  const std::string claimed = Piece((Me().*family->record)[family->claimed].String(), ";", family->part);
  for (const Reward& row : *rows) {
    Goal& goal = goals.emplace_back();
    goal.id = row.ID;
    goal.claimed = RoleInfo::Holds(claimed, row.ID);
    goal.rewards = type >= FirstRace && type <= LastRace ? OfRace(row.Rewardinfo)
                   : type == DayBoxes || type == WeekBoxes
                       ? OfOwnSex(row.Rewardinfo)
                       : OfOwnSex(ReadRewards({"Rewardinfo", row.Rewardinfo}, {.lenient = true}));
    if (!family->now) {
      const int best = ToInt(Piece(row.Condition, ";", 0)), worst = ToInt(Piece(row.Condition, ";", 1));
      // A race is a yes or no: now becomes 1 inside the range and 0 outside, against the default
      // aim of 1. With "4;10" rank 7 is ready and rank 11 isn't.
      goal.now = rank >= best && rank <= worst;
      goal.text = RankText(best, worst);
      continue;
    }
    // Days have no condition: their place in the table tells it.
    goal.aim = row.Condition.empty() ? static_cast<int>(goals.size()) : ToInt(row.Condition);
    // The aim above counts the goal just added, so the first row without a condition asks for 1
    // and the seventh for 7.
    goal.now = family->now();
    // Comparing the function tells families that count steps from the others; their aim is shown
    // by its step name, not as a number.
    const bool steps = family->now == Step;
    goal.text = Format(family->text, steps ? UIService::GetStep(goal.aim) : std::to_string(goal.aim));
    if (type == StepGifts) goal.locked = Format("<size=22>{}</size>阶可领取", UIService::GetStep(goal.aim));
  }
  return goals;
}

std::vector<Goal> SignWeek(int week, int day, bool isSigned) {
  constexpr int Type = 1;
  std::vector<Goal> goals;
  const RewardTable::Rows* const rows = GameCache::Reward.Find(Type);
  if (!rows) return goals;
  for (const Reward& row : *rows) {
    // The first piece of a condition is the week; rows of other weeks don't count towards the day
    // number.
    if (ToInt(Piece(row.Condition, ";", 0)) != week) continue;
    Goal& goal = goals.emplace_back();
    // Days are numbered by their order among the week's rows, not by row ID, so these rows must
    // stand in the order of the days.
    goal.id = static_cast<int>(goals.size());
    // On day 3, not yet signed, days 1 and 2 are claimed, day 3 has now 1 of 1 and is ready, and
    // later days have 0 of 1.
    goal.claimed = goal.id < day || (goal.id == day && isSigned);
    goal.now = goal.id == day;
    goal.text = Format("第{}天", goal.id);
    goal.rewards = OfOwnSex(ReadRewards({"Rewardinfo", row.Rewardinfo}, {.lenient = true}));
  }
  return goals;
}

std::vector<Goal> DayTasks() {
  constexpr int DayData = 2;
  const std::string claimed = Me().roleDayTask["task"].String();
  std::vector<Goal> goals;
  for (const TaskBase& task : GameCache::TaskBase) {
    Goal& goal = goals.emplace_back(FromCondition(task.ID, task.Desc, task.Param, DayData, claimed));
    goal.rewards = OfOwnSex(task.reward);
  }
  return goals;
}

std::vector<Goal> OpenDayTasks() {
  std::vector<Goal> tasks = DayTasks();
  // The goal's id is the task's own ID, so it finds the row again. A task whose Grade equals the
  // level stays.
  std::erase_if(tasks, [](const Goal& goal) { return GameCache::TaskBase[goal.id].Grade > Level(); });
  return tasks;
}

std::vector<Goal> LevelTasks(int level) {
  const auto record = Me().LeevelMapDataList.find(level);
  // A level without a record of its own has nothing claimed yet; its tasks are still listed.
  const std::string claimed = record == Me().LeevelMapDataList.end() ? "" : record->second.hasDraw;
  std::vector<Goal> goals;
  const auto* const rows = GameCache::LevelMapDataList.Find(level);
  if (!rows) return goals;
  for (const LevelMapData& task : *rows) {
    // LevelIDAdd plus the level makes the counters those of this level, so the same condition can
    // stand differently in two levels.
    Goal& goal = goals.emplace_back(
        FromCondition(task.id, task.conditions, task.param, LevelMapData::LevelIDAdd + level, claimed));
    goal.rewards = task.GetFreeReward(Role::Sex());
  }
  return goals;
}

std::vector<Goal> LevelGifts() {
  constexpr int OfLevels = 1;
  const std::string claimed = CharacterService::GetCharacterProperty(ChaProperty::已经领取的等级礼包).Value;
  std::vector<Goal> goals;
  for (const GradeReward& row : GameCache::GradeReward) {
    if (row.Tpye != OfLevels) continue;
    Goal& goal = goals.emplace_back();
    goal.id = row.ID;
    goal.aim = row.AskLevel;
    goal.now = Level();
    // Claims are kept by level here, not by row ID. The semicolons on both sides keep level 10
    // from being found in ";110;".
    goal.claimed = Contains(";" + claimed + ";", Format(";{};", row.AskLevel));
    goal.text = row.Name;
    goal.locked = Format("<size=22>{}</size>级可领取", row.AskLevel);
    const std::vector<int> ids = UITool::GetGradeRewardIds(row.Param1);
    // Ids, numbers and days are parallel lists, matched by their index.
    for (size_t i = 0; i < ids.size(); ++i)
      goal.rewards.push_back({ids[i], ToInt(Piece(row.Param2, ";", i)), ToInt(Piece(row.Itemdays, ";", i))});
  }
  return goals;
}

std::vector<Goal> VipGifts() {
  constexpr int Need = 2, FirstBag = 100;
  const std::string claimed = CharacterService::GetCharacterProperty(ChaProperty::已经领取的VIP等级礼包).Value;
  std::map<int, Goal> grades;
  for (const Vip& row : GameCache::Vipdatas) {
    // A grade has its data spread over several rows, which meet in one goal here. The map also
    // returns the grades in ascending order.
    Goal& goal = grades[row.Grade];
    goal.id = row.Grade;
    goal.now = Me().roleSocial->buy;
    if (row.Name == Need)
      goal.aim = ToInt(row.Value);
    else
      goal.text = row.Value;  // all that it brings, between commas
    // Whole pieces are compared, so grade 1 isn't found in "11"; commas and semicolons both
    // separate.
    goal.claimed = std::ranges::count(Split(claimed, ",;"), std::to_string(row.Grade)) > 0;
    goal.rewards = InGiftBag(FirstBag + row.Grade);
  }
  std::vector<Goal> goals;
  for (auto& [grade, goal] : grades) goals.push_back(std::move(goal));
  return goals;
}

std::vector<RewardShowData> InGiftBag(int bag) {
  std::vector<RewardShowData> rewards;
  const GiftBag* const row = GameCache::GiftBag.Find(bag);
  if (!row) return rewards;
  const auto items = Split(row->itemId, ","), counts = Split(row->Number, ","), days = Split(row->Time, ",");
  for (size_t i = 0; i < items.size(); ++i) {
    const std::vector<int> ids = UITool::GetGradeRewardIds(items[i]);  // "20004:20005" is for a man or a woman
    // Skipped items don't shift the others, because i still counts their places. A number or day
    // missing at the end of its list becomes 0.
    if (!ids.empty() && ids[0] > 0)
      rewards.push_back({ids[0], i < counts.size() ? ToInt(counts[i]) : 0, i < days.size() ? ToInt(days[i]) : 0});
  }
  return rewards;
}

bool AnyReady(const std::vector<Goal>& goals) {
  return std::ranges::any_of(goals, [](const Goal& goal) { return goal.Is() == ClaimState::Ready; });
}

void SortTaskGrade(std::vector<Goal>& goals) {
  // Claimed is tested first inside Is(), so a collected goal goes to the end though its count is
  // full.
  const auto place = [](const Goal& goal) {
    const ClaimState state = goal.Is();
    return state == ClaimState::Ready ? 0 : state == ClaimState::Going ? 1 : 2;
  };
  std::ranges::stable_sort(goals, {}, place);
}
