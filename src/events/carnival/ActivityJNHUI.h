// The carnival of a player's first days: tasks for each day, and a big reward for so many of all.
#pragma once

#include "events/EventTasks.h"
#include "figures/TryOn.h"
#include "ui/Tabs.h"
#include "ui/UILogic.h"
#include "ui/UIWarpContent.h"

class ActivityJNHUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mBackBtn, mGetRewardBtn, mRewardListButton;
  Ref<Text> mSurplusText, mFilledText;
  Ref<Image> mFilledImage;
  Ref<Image> mAdImage;  // a picture for each stage
  Ref<TryOn> mShow;     // what the next stage brings
  Ref<Tabs> mDays;
  Ref<UIWarpContent> mActivityContent;
  FIELDS_AFTER(UIMonoBase, mBackBtn, mGetRewardBtn, mRewardListButton, mSurplusText, mFilledText, mFilledImage,
               mAdImage, mShow, mDays, mActivityContent)
};

class ActivityJNHUI : public UISingletonMono<ActivityJNHUI, ActivityJNHUIMono> {
 public:
  ActivityJNHUI() { UIType = UITypes::界面; }
  static void Show();
  void OnStarted() override;

 private:
  void ShowDay(int day);
  void MarkDays();
  void ShowStage();
  Carnival carnival;
  int presented = 0;  // item
};

// All stages, and which of them were taken.
class JNHFinalRewardListUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mBackBtn;
  Ref<UIWarpContent> mAchieveList;
  FIELDS_AFTER(UIMonoBase, mBackBtn, mAchieveList)
};

class JNHFinalRewardListUI : public UISingletonMono<JNHFinalRewardListUI, JNHFinalRewardListUIMono> {
 public:
  static void Show();
  void OnStarted() override;
};
