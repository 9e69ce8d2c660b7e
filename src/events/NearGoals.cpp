/*
 * Finds unfinished goals that fights count for, and estimates from the last fight how many more
 * they take. Remember has to run before the fight's results arrive, since Find compares the
 * present counts with the ones it stored; without it the list is empty. Draw puts the result into
 * a fixed number of lines, and runs again when tasks, levels or achievements change.
 */
#include "events/NearGoals.h"

#include <set>

#include "data/FunctionOpenData.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/MapRows.h"
#include "data/RewardRows.h"
#include "data/Role.h"
#include "events/EventTasks.h"
#include "net/ServerAPI.h"
#include "ui/ClaimButton.h"
#include "ui/ShowItemBaseMono.h"
#include "ui/UITool.h"

static const RegisterComponent<NearGoalMono> row;
static const RegisterComponent<NearGoals> list;

namespace {

int Level() { return GameCache::GameUserInfo->roleInfo->level; }

std::vector<Goal> TasksOfAllLevels() {
  std::vector<Goal> all;
  // Levels above the player's own are left out, though LevelTasks would list them.
  for (const auto& group : GameCache::LevelMapDataList)
    if (group.key <= Level()) std::ranges::copy(LevelTasks(group.key), std::back_inserter(all));
  return all;
}

std::vector<Goal> Achievements() {
  std::vector<Goal> all;
  for (const AchieveBase& row : GameCache::AchieveBaseDatas)
    all.push_back({.id = row.ID,
                   .now = UITool::GetAchieveConditionCurNum(row),
                   .aim = UITool::GetAchieveConditionTargetNum(row),
                   .claimed = UITool::GetAchieveIsHasGet(row),
                   .text = UITool::GetAchieveConditionTargetDecs(row)[2],
                   .condition = row.Condition,
                   .rewards = row.GetReward()});
  return all;
}

struct Source {
  FunctionType function;
  std::vector<Goal> (*goals)();
  void (*claim)(int id);
};
// Pairs a list of goals with the request that claims from it. The addresses of these entries serve
// as keys in Progress, so ids may repeat between sources.
constexpr Source Sources[] = {
    {FunctionType::每日任务, OpenDayTasks, [](int id) { ServerAPI::RewardOP(15, id); }},
    {FunctionType::等级地图, TasksOfAllLevels, [](int id) { ServerAPI::ActivityOPLevel(12, id); }},
    {FunctionType::成就, Achievements, [](int id) { ServerAPI::RewardOP(13, id); }},
};

// By source and goal.
using Progress = std::map<std::pair<const Source*, int>, int>;
Progress& Before() {
  static Progress before;
  return before;
}

}  // namespace

void NearGoals::Remember() {
  Before().clear();
  // Functions still closed are stored too, so one that opens through the fight has a count to
  // compare with.
  for (const Source& source : Sources)
    for (const Goal& goal : source.goals())
      if (!goal.claimed) Before()[{&source, goal.id}] = goal.now;
}

// Counted by fights alone: "modelNum", "mapVic" and the like. Gold also comes from what is claimed here.
static bool IsForFighters(const Goal& goal) {
  const std::string_view counter = UIToolTaskConditionCur::GetCounter(goal.condition);
  constexpr std::string_view Counters[] = {"model", "map", "weapon", "friendFight", "friendWin"};
  return std::ranges::any_of(Counters, [counter](std::string_view start) { return counter.starts_with(start); });
}

std::vector<NearGoals::Near> NearGoals::Find() {
  constexpr int Evening = 9;  // fights: what takes longer isn't near
  std::vector<Near> found;
  for (const Source& source : Sources) {
    if (!FunctionOpenData::IsEnoughToOpenFun(source.function)) continue;
    for (const Goal& goal : source.goals()) {
      // Goals that were claimed before the fight, or are new since, have no stored count and are
      // skipped.
      const auto before = Before().find({&source, goal.id});
      if (goal.claimed || before == Before().end() || !IsForFighters(goal)) continue;
      const int step = goal.now - before->second, left = std::max(0, goal.aim - goal.now);
      // Rounds up: from 10 to 14 with an aim of 20 the step is 4 and 6 are left, so (6 + 3) / 4
      // gives 2 fights. With a step of 1 and 10 left it is beyond nine fights and stays 0.
      const int fights = step > 0 && left <= step * Evening ? (left + step - 1) / step : 0;
      // The claim keeps a reference into the static Sources and a copy of the id, so it may
      // outlive this list.
      found.push_back({goal, [&source, id = goal.id] { source.claim(id); }, left, fights});
    }
  }
  // What is done, what the last fight moved, and the rest.
  std::ranges::stable_sort(
      found, {}, [](const Near& near) { return std::tuple(near.left > 0, near.fights == 0, near.fights, near.left); });
  // Sorted by done or not, then by having an estimate, then by fewer fights and less left; ties
  // keep the order of the sources.
  return found;
}

void NearGoals::OnStarted() {
  GameDelegateMgr::RegDayTaskChange(*this, [this](const Json&) { Draw(); });
  GameDelegateMgr::RegDayConfigChange(*this, [this] { Draw(); });
  GameDelegateMgr::RegLevelTaskChange(*this, [this] { Draw(); });
  GameDelegateMgr::RegAchieveChange(*this, [this] { Draw(); });
  Draw();
}

void NearGoals::Draw() {
  std::vector<Near> near = Find();
  // Gathered before equal texts are removed, so ClaimAll also gets the claims of goals that have
  // no line of their own.
  std::vector<std::function<void()>> ready;
  for (const Near& one : near)
    if (one.left == 0) ready.push_back(one.claim);
  mAll->Offer(std::move(ready));
  // Two levels may ask the same.
  std::set<std::string> texts;
  // The first of equal texts stays, which after the sort is the one nearest to its end.
  std::erase_if(near, [&](const Near& one) { return !texts.insert(one.goal.text).second; });
  mNone->Object().SetActive(near.empty());
  for (size_t i = 0; i < mGoals.size(); ++i) {
    const NearGoalMono& line = *mGoals[i];
    line.Object().SetActive(i < near.size());
    if (i >= near.size()) continue;
    const auto& [goal, claim, left, fights] = near[i];
    // Capped, so that 7 of 5 shows as "5/5" and the bar ends at full.
    const int now = std::min(goal.now, goal.aim);
    line.mText->Set(goal.text);
    line.mNum->Set(Format("{}/{}", now, goal.aim));
    line.mFill->SetFill(static_cast<float>(now) / static_cast<float>(std::max(1, goal.aim)));
    line.mReward->Object().SetActive(!goal.rewards.empty());
    if (!goal.rewards.empty()) line.mReward->Refresh(goal.rewards.front());
    line.mGet->SetShow(left == 0);
    line.mGet->BindClick(claim);
    line.mFights->Set(left == 0 ? std::string() : fights ? Format("再打{}场", fights) : Format("还差{}", left));
  }
}
