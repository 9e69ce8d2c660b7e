// The window of running events: those of one kind, or all that have no place of their own, before what everybody gets
// for being there. The great kinds have a look of their own.
#pragma once

#include "events/PanelHost.h"

class ActivityCurrencyUIMono : public UIMonoBase {
 public:
  Ref<SceneObject> mLiftBg;  // the column of tabs, which comes in from the left
  Ref<UIWrapper> mBackBtn;
  Ref<Text> mName, mTime;  // what the events are called, and from when to when they go on
  Ref<PanelHost> mPanels;
  static constexpr std::string_view OptionalFields = " ResetBgRectTrans PerspevtiveObj mTime ";
  FIELDS_AFTER(UIMonoBase, mLiftBg, mBackBtn, mName, mTime, mPanels)
};

class ActivityCurrencyUI : public UISingletonMono<ActivityCurrencyUI, ActivityCurrencyUIMono> {
 public:
  static constexpr int General = -1;
  ActivityCurrencyUI() { UIType = UITypes::界面; }
  static void Show(int vActivityType);  // an ActivityTimeType, or General
  void OnStarted() override;

 private:
  void InitActivityData();
  static std::string GetActivityMainUI(int vActivityType);  // the bundle of its look
  int type = General;
};
