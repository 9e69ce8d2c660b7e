/*
 * Now gathers the season, its levels and the player's progress into one value, and the other
 * methods answer from it. What was claimed or finished is still looked up in GameUserInfo at each
 * call. The levels are pointers to GameCache's rows, so a state must not be kept across a reload
 * of that table.
 */
#include "data/BadgeState.h"

#include "core/TimeAction.h"
#include "data/EventTimes.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/Role.h"

namespace {
constexpr int BadgeLevels = 4;  // of the table of experience
enum TaskType { Weekly = 1, OfSeason = 2 };
}  // namespace

BadgeState BadgeState::Now() {
  BadgeState state;
  // Seasons that have no levels and tasks of their own repeat the last ones.
  if (const ActivityTime* const running = RunningEvent(ActivityTimeType::战阶赛))
    for (const TrinketLv& row : GameCache::trinketLvList)
      if (row.season <= running->Num) state.season = std::max(state.season, row.season);
  for (const TrinketLv& row : GameCache::trinketLvList)
    if (row.season == state.season) state.levels.push_back(&row);
  // Next relies on this order to find the lowest level first.
  std::ranges::stable_sort(state.levels, {}, &TrinketLv::grade);
  if (const MonthCardData* const card = GameCache::GameUserInfo->roleSocial->CurMonthCard.Get()) {
    state.level = card->vipLevel;
    state.exp = card->exp;
    state.hasCard = card->isVip;
  }
  // Without a matching row nextExp keeps its default of 1, and it is never less.
  for (const LvExp& row : GameCache::LvExp)
    if (row.Type == BadgeLevels && row.Grade == state.level) state.nextExp = std::max(1, row.UpExp);
  return state;
}

bool BadgeState::Has(const TrinketLv& row, bool free) const {
  // Commas around both sides make it match whole entries only: in "12f,3v" the search for ",2f,"
  // finds nothing.
  return Contains("," + GameCache::GameUserInfo->treward + ",", Format(",{}{},", row.id, free ? 'f' : 'v'));
}

const std::vector<RewardShowData>& BadgeState::Rewards(const TrinketLv& row, bool free) const {
  return free ? row.GetFreeReward(Role::Sex()) : row.GetVipReward(Role::Sex());
}

bool BadgeState::CanClaim(const TrinketLv& row, bool free) const {
  // A level whose list is empty for this sex has nothing to claim, so Next passes over it.
  return row.grade <= level && (free || hasCard) && !Rewards(row, free).empty() && !Has(row, free);
}

std::optional<BadgeState::Reward> BadgeState::Next() const {
  // Goes level by level, the free reward before the premium one of the same level.
  for (const TrinketLv* const row : levels)
    for (const bool free : {true, false})
      if (CanClaim(*row, free)) return Reward{row, free};
  return {};
}

std::vector<RewardShowData> BadgeState::Unclaimed(bool free, bool premium) const {
  std::vector<RewardShowData> rewards;
  for (const TrinketLv* const row : levels)
    for (const bool isFree : {true, false}) {
      // Unlike CanClaim this doesn't ask for the card. Unclaimed(false, true) therefore also
      // lists, for a player without one, the premium rewards of the levels he has reached.
      if (row->grade > level || !(isFree ? free : premium) || Has(*row, isFree)) continue;
      const auto& more = Rewards(*row, isFree);
      rewards.insert(rewards.end(), more.begin(), more.end());
    }
  return rewards;
}

std::vector<const TrinketTask*> BadgeState::Tasks(bool weekly) const {
  // Weekly tasks are numbered by the week of the month, so the same season shows others when the
  // week changes.
  const int week = TimeAction::GetWeekOfMonth(TimeAction::GetCurSysTime());
  std::vector<const TrinketTask*> tasks;
  for (const TrinketTask& row : GameCache::trinketTaskList)
    if (row.season == season && (weekly ? row.type == Weekly && row.week == week : row.type == OfSeason))
      tasks.push_back(&row);
  // false sorts before true, so open tasks lead, and each group runs by id.
  std::ranges::sort(tasks, {}, [](const TrinketTask* row) { return std::pair(IsDone(*row), row->id); });
  return tasks;
}

bool BadgeState::IsDone(const TrinketTask& task) {
  return Contains("," + GameCache::GameUserInfo->tctask + ",", Format(",{},", task.id));
}

// "60": badge experience; "2,30"; "10001,1,7" with its days.
RewardShowData BadgeState::RewardOf(const TrinketTask& task) {
  const auto fields = Split(task.reward, ",");
  // A single number is an amount, not an item: "60" becomes 60 of 徽章经验.
  if (fields.size() == 1) return {static_cast<int>(Item_ID::徽章经验), ToInt(fields[0]), 0};
  return {ToInt(fields[0]), ToInt(fields[1]), fields.size() > 2 ? ToInt(fields[2]) : 0};
}
