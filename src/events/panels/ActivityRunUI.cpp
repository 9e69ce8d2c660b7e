// A run in three days: each day's tasks bring the player further, and some of the way is rewarded.
#include "events/RewardBox.h"
#include "events/TaskBaseMono.h"
#include "events/TaskPanel.h"

#include "core/GameCache.h"
#include "core/TimeAction.h"
#include "data/ActivityRows.h"
#include "net/ServerAPI.h"

namespace {

class ActivityRunUIMono : public TaskPanelMono {
 public:
  Ref<Text> mItemCount;
  Ref<Image> mWay;
  std::vector<Ref<SceneObject>> mDayImageList, mDayLockImageList;  // the present day, and those to come
  std::vector<Ref<RewardBox>> mRewardMonoList;
  FIELDS_AFTER(TaskPanelMono, mItemCount, mWay, mDayImageList, mDayLockImageList, mRewardMonoList)
};
const RegisterComponent<ActivityRunUIMono> view;

class ActivityRunUI : public TaskPanel {
 protected:
  // From 1; the first one before and after the event.
  int Day() const {
    const ActivityTime* const event = GameCache::actTimes.Find(View->mMainActivityId);
    const auto start = event ? TimeAction::Parse(event->StartTime) : std::nullopt;
    if (!start) return 1;
    const auto days = (std::chrono::floor<std::chrono::days>(TimeAction::GetCurSysTime()) -
                       std::chrono::floor<std::chrono::days>(*start))
                          .count();
    return days < 0 || days > 2 ? 1 : static_cast<int>(days) + 1;
  }
  EventTasks Tasks() const override { return EventTasks(View->mMainActivityId, View->mActivityId, Day()); }

  void Draw() override {
    ActivityRunUIMono& panel = *View.As<ActivityRunUIMono>();
    const auto today = static_cast<size_t>(Day());
    for (size_t i = 0; i < panel.mDayImageList.size(); ++i) {
      panel.mDayImageList[i]->SetActive(i + 1 == today);
      panel.mDayLockImageList[i]->SetActive(i + 1 > today);
    }
    std::vector<Goal> goals = Tasks().All();
    SortGoals(goals);
    // What these give is distance, and stands as a text.
    for (Goal& goal : goals)
      if (const ActivityCondition* const row = GameCache::actConditions.Find(goal.id))
        goal.text += Format("\n<color=#ffd54a>{}</color>", row->RewardShow);
    ShowGoals(*panel.mTaskContent, std::move(goals), [tasks = Tasks()](const Goal& goal) { tasks.Claim(goal.id); });

    const std::vector<Goal> stages = RunStages(View->mMainActivityId, View->mActivityId);
    const int distance = RunDistance(View->mMainActivityId, View->mActivityId);
    panel.mItemCount->Set(Format("已前进：{}公里", distance));
    panel.mWay->SetFill(stages.empty() ? 0 : static_cast<float>(distance) / static_cast<float>(stages.back().aim));
    for (size_t i = 0; i < panel.mRewardMonoList.size(); ++i) {
      panel.mRewardMonoList[i]->Object().SetActive(i < stages.size());
      if (i < stages.size()) panel.mRewardMonoList[i]->Show(stages[i], [index = stages[i].id] { ClaimStage(index); });
    }
  }

 private:
  static void ClaimStage(int index) {
    constexpr int Stage = 17;
    ServerAPI::ActivityOPIndex(Stage, index);
  }
};
const RegisterComponent<ActivityRunUI> panel;

}  // namespace
