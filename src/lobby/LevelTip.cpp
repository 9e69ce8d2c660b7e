/*
 * Keeps a tip in the lobby current. LevelTipsRefresh picks the unfinished task with the greatest
 * share done, or a random hint when there is none, fills the panel and binds its button to where
 * it leads. It runs when the component is enabled, 30 seconds after the last refresh or close, and
 * when the ladder stops being new to the player.
 */
#include "lobby/LevelTip.h"

#include "core/GameCache.h"
#include "core/GameDelegateMgr.h"
#include "data/FunctionOpenData.h"
#include "data/MapRows.h"
#include "data/Role.h"
#include "engine/base/random.h"
#include "events/Goals.h"
#include "ui/Screens.h"
#include "ui/ShowItemBaseMono.h"
#include "ui/UITool.h"

static const RegisterComponent<LevelTip> registered;

namespace {

struct Task {
  Goal goal;
  std::string tip;
};

std::optional<Task> NearestToItsEnd() {
  std::optional<Task> best;
  float most = -1;
  const int reached = GameCache::GameUserInfo->roleInfo->level;
  for (const auto& group : GameCache::LevelMapDataList) {
    if (group.key > reached) continue;
    const std::vector<Goal> goals = LevelTasks(group.key);
    for (size_t i = 0; i < goals.size(); ++i) {
      const float done = static_cast<float>(goals[i].now) / static_cast<float>(std::max(1, goals[i].aim));
      // A task with 3 of 4 done, 0.75, beats one with 5 of 10, 0.5. On a tie the later one wins,
      // as it isn't smaller.
      if (goals[i].Is() != ClaimState::Going || done < most) continue;
      most = done;
      best = {goals[i], group.rows[i].tip};
    }
  }
  return best;
}

struct Hint {
  std::string text;
  int tab = 0;
};

std::optional<Hint> SomeHint() {
  std::vector<Hint> hints;
  int tab = 0;
  // Tabs count the groups that have rows, also those whose text is empty; these are removed
  // afterwards, so the numbers of the rest still fit. If the second of three has no text, the
  // hints left lead to tabs 0 and 2.
  for (const auto& group : GameCache::LevelMapTabDataList)
    if (!group.rows.empty()) hints.push_back({group.rows.front().Tips, tab++});
  std::erase_if(hints, [](const Hint& hint) { return hint.text.empty(); });
  if (hints.empty()) return {};
  return hints[static_cast<size_t>(Random::Range(0, static_cast<int>(hints.size())))];
}

}  // namespace

void LevelTip::OnCreated() {
  // It waits until the lobby has introduced what it is about.
  GameDelegateMgr::RegRoleInfoChange(*this, [this] {
    // exchange stores the new state and returns the old one, so this fires once, when new turns to
    // not new.
    if (std::exchange(isNew, FunctionOpenData::IsNew(FunctionType::等级地图)) && !isNew) LevelTipsRefresh();
  });
  mLevelTipsCloseBtn->BindClick([this] {
    mLevelTipsContent->SetActive(false);
    RefreshLater();
  });
}

void LevelTip::RefreshLater() {
  constexpr double Pause = 30;
  timer.Stop();
  timer = After(Pause, [this] { LevelTipsRefresh(); });
}

void LevelTip::LevelTipsRefresh() {
  // Set first, so that the next round comes even when the method returns early.
  RefreshLater();
  const std::optional<Task> task = NearestToItsEnd();
  const std::optional<Hint> hint = task ? std::nullopt : SomeHint();
  isNew = FunctionOpenData::IsNew(FunctionType::等级地图);
  mLevelTipsContent->SetActive(!isNew && FunctionOpenData::IsEnoughToOpenFun(FunctionType::等级地图) && (task || hint));
  mLevelTipRewardObj->SetActive(task.has_value());
  if (hint) {
    mLevelTipsText->Set(hint->text);
    mLevelTipsGotoBtn->BindClick([tab = hint->tab] { Screens::Open("LevelTipsUI", tab); });
  }
  if (!task) return;
  const Goal& goal = task->goal;
  const std::string now = std::to_string(goal.now), aim = std::to_string(goal.aim);
  // With 3 of 5, x in the tip becomes 3 and n becomes 5.
  mLevelTipsText->Set(Replace(Replace(task->tip, "x", now), "n", aim));
  mLevelTipCurNum->Set(now + "/" + aim);
  mLevelTipCurFill->SetFill(static_cast<float>(goal.now) / static_cast<float>(std::max(1, goal.aim)));
  mLevelTipRewardItem->Object().SetActive(!goal.rewards.empty());
  if (!goal.rewards.empty()) mLevelTipRewardItem->Refresh(goal.rewards.front());
  // The condition is copied, because task ends with this method.
  mLevelTipsGotoBtn->BindClick([condition = goal.condition] { UITool::GetAchieveConditionGoto(condition); });
}
