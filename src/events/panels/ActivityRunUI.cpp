// A run in three days: each day's tasks bring the player further, and some of the way is rewarded.
#include "events/RewardBox.h"
#include "events/TaskBaseMono.h"
#include "events/TaskPanel.h"

#include "core/TimeAction.h"
#include "data/ActivityRows.h"
#include "data/GameCache.h"
#include "net/ServerAPI.h"

namespace {

// A part of the way, with marks that light up and a chest at its end.
class ActivityRunRewardItemMono : public UIMonoBase {
 public:
  Ref<Text> mMiniText, mMaxText;
  std::vector<Ref<SceneObject>> mImageList;  // what is lit of each mark
  Ref<RewardBox> mBox;
  FIELDS_AFTER(UIMonoBase, mMiniText, mMaxText, mImageList, mBox)
  void UpdateRewardMono(const Goal& stage, int before);
};
const RegisterComponent<ActivityRunRewardItemMono> band;

class ActivityRunUIMono : public TaskPanelMono {
 public:
  Ref<Text> mItemCount;
  std::vector<Ref<Image>> mDayImageList;  // past, today's, to come
  std::vector<Ref<SceneObject>> mDayLockImageList;
  Ref<UIWarpContent> mRewards;
  FIELDS_AFTER(TaskPanelMono, mItemCount, mDayImageList, mDayLockImageList, mRewards)
};
const RegisterComponent<ActivityRunUIMono> view;

// The day decides which tasks the base panel lists, through Tasks. SortData then adapts their
// texts, and CreateItems redraws everything in turn: the tasks, the marks of the days, the stages
// with their chests, and the distance.
class ActivityRunUI : public TaskPanel {
 public:
  void OnStarted() override;

 protected:
  // The day is worked out at each call, so a refresh after midnight brings the next day's tasks.
  EventTasks Tasks() const override { return EventTasks(View->mMainActivityId, View->mActivityId, Day()); }
  void SortData(std::vector<Goal>& goals) override;
  void CreateItems() override;

 private:
  int Day() const;  // from 1; the first one before and after the event
  void RefreshDay() const;
  void RefreshRewardList() const;
};
const RegisterComponent<ActivityRunUI> panel;

}  // namespace

void ActivityRunUI::OnStarted() {
  TaskPanel::OnStarted();
  const std::vector<Goal> stages = RunStages(View->mMainActivityId, View->mActivityId);
  // Scrolls to the first stage whose chest wasn't taken. This is done at the start and not in
  // CreateItems. If all were taken, the list isn't moved.
  const auto next = std::ranges::find(stages, false, &Goal::claimed);
  if (next != stages.end())
    View.As<ActivityRunUIMono>()->mRewards->setUpdateRectItem(static_cast<int>(next - stages.begin()));
}

int ActivityRunUI::Day() const {
  const ActivityTime* const event = GameCache::actTimes.Find(View->mMainActivityId);
  const auto start = event ? TimeAction::Parse(event->StartTime) : std::nullopt;
  if (!start) return 1;
  // Counts calendar days, not spans of 24 hours: with a start at 18:00, 02:00 of the next morning
  // is already day 2.
  const auto days = (std::chrono::floor<std::chrono::days>(TimeAction::GetCurSysTime()) -
                     std::chrono::floor<std::chrono::days>(*start))
                        .count();
  // Differences of 0, 1 and 2 give days 1, 2 and 3. Others, such as -1 or 3, give 1.
  return days < 0 || days > 2 ? 1 : static_cast<int>(days) + 1;
}

// What these give is distance, and stands as a text.
void ActivityRunUI::SortData(std::vector<Goal>& goals) {
  SortTaskGrade(goals);
  for (Goal& goal : goals) {
    // Progress is capped at the aim: 7 of 5 is shown as (5/5).
    goal.text += Format("({}/{})", std::min(goal.now, goal.aim), goal.aim);
    goal.count = GameCache::actConditions[goal.id].RewardShow;
  }
}

void ActivityRunUI::CreateItems() {
  TaskPanel::CreateItems();
  RefreshDay();
  RefreshRewardList();
  View.As<ActivityRunUIMono>()->mItemCount->Set(
      Format("已前进：{}公里", RunDistance(View->mMainActivityId, View->mActivityId)));
}

void ActivityRunUI::RefreshDay() const {
  enum Look { Past, Now, Later };
  const ActivityRunUIMono& shown = *View.As<ActivityRunUIMono>();
  // From 0 here, to match the places in the lists of images.
  const int today = Day() - 1;
  for (int i = 0; i < static_cast<int>(shown.mDayImageList.size()); ++i) {
    // The values of Look are the numbers of the sprites, so their order matters. On day 2 the
    // three images show Past, Now and Later, and just the third is locked. There must be a lock
    // for each image.
    shown.mDayImageList[static_cast<size_t>(i)]->SetSprite(i < today ? Past : i == today ? Now : Later);
    shown.mDayLockImageList[static_cast<size_t>(i)]->SetActive(i > today);
  }
}

void ActivityRunUI::RefreshRewardList() const {
  const std::vector<Goal> stages = RunStages(View->mMainActivityId, View->mActivityId);
  UIWarpContent& list = *View.As<ActivityRunUIMono>()->mRewards;
  list.SetOnInitializeItem([stages](const Ref<SceneObject>& node, int index) {
    constexpr int Step = 10;
    const auto place = static_cast<size_t>(index);
    // A stage begins one step after the end of the one before: with aims 50 and 100 the second
    // runs from 60 to 100. Where a stage is shorter than the step, as with 50 and 55, the min
    // below lets it begin at its own aim.
    const int before = index > 0 ? stages[place - 1].aim + Step : 0;
    node->Get<ActivityRunRewardItemMono>()->UpdateRewardMono(stages[place], std::min(before, stages[place].aim));
  });
  list.Init(static_cast<int>(stages.size()));
}

// Fills one stage from its start and its goal: the numbers at both ends change colour when
// reached, the marks between them light up, and the box takes the claim.
void ActivityRunRewardItemMono::UpdateRewardMono(const Goal& stage, int before) {
  constexpr Colour Reached(41 / 255.0f, 60 / 255.0f, 99 / 255.0f), Ahead(241 / 255.0f, 241 / 255.0f, 241 / 255.0f);
  mMiniText->Set(std::to_string(before));
  mMaxText->Set(std::to_string(stage.aim));
  mMiniText->SetColour(stage.now >= before ? Reached : Ahead);
  mMaxText->SetColour(stage.now >= stage.aim ? Reached : Ahead);
  // The marks spread evenly with the first at the start and the last at the aim, so there is one
  // gap fewer than marks. From 60 to 100 with five marks they stand at 60, 70, 80, 90 and 100, and
  // a distance of 85 lights three. The max avoids dividing by 0 when there is one mark.
  const float steps = static_cast<float>(std::max<size_t>(1, mImageList.size() - 1));
  for (size_t i = 0; i < mImageList.size(); ++i) {
    const float mark =
        static_cast<float>(before) + static_cast<float>(i) * static_cast<float>(stage.aim - before) / steps;
    mImageList[i]->SetActive(static_cast<float>(stage.now) >= mark);
  }
  // Stages are claimed by their own request and not through Tasks, which covers the tasks of one
  // day.
  mBox->Show(stage, [index = stage.id](OnReply then) {
    constexpr int Stage = 17;
    ServerAPI::ActivityOPIndex(Stage, index, std::move(then));
  });
}
