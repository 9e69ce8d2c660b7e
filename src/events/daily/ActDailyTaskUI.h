// The day's tasks, and the chests for those who are around often.
#pragma once

#include "events/RewardBox.h"
#include "events/TaskBaseMono.h"

class DayTaskMono : public TaskBaseMono {
 public:
  Ref<Text> mLive, mExp;  // what else it brings: liveness, experience
  Ref<Image> mIcon;
  FIELDS_AFTER(TaskBaseMono, mLive, mExp, mIcon)
};

class ActDailyTaskUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> BackBtn;
  Ref<UIWarpContent> mTasks;
  Ref<SceneObject> RootFilled;  // the bar of liveness, which comes from above
  Ref<Image> RootFilledLiveValue;
  Ref<Text> mToday, mWeek;
  std::vector<Ref<RewardBox>> mDayBoxes, mWeekBoxes;
  FIELDS_AFTER(UIMonoBase, BackBtn, mTasks, RootFilled, RootFilledLiveValue, mToday, mWeek, mDayBoxes, mWeekBoxes)
};

class ActDailyTaskUI : public UISingletonMono<ActDailyTaskUI, ActDailyTaskUIMono> {
 public:
  ActDailyTaskUI() { UIType = UITypes::界面; }
  static void Show();
  void OnStarted() override;

 private:
  void DayTaskChangeCallBack(const Json& vData);
  void ShowItem();
  void FillTask(DayTaskMono& row, const Goal& goal) const;
  void RefreshLiveness();
  void OfferAll();  // tasks, and the chests that they open
};
