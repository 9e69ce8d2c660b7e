// The window of running events: those of one kind, or all that have no place of their own, after what everybody gets
// for being there.
#pragma once

#include "events/PanelHost.h"

class ActivityCurrencyUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mBackBtn;
  Ref<Text> mName, mTime;
  Ref<PanelHost> mPanels;
  FIELDS_AFTER(UIMonoBase, mBackBtn, mName, mTime, mPanels)
};

class ActivityCurrencyUI : public UISingletonMono<ActivityCurrencyUI, ActivityCurrencyUIMono> {
 public:
  static constexpr int General = -1, OnlineGifts = -2;  // the latter: General, at the chests for being here
  ActivityCurrencyUI() { UIType = UITypes::界面; }
  static void Show(int vActivityType) {  // an ActivityTimeType, or one of those
    Open("activitycurrencyui", [=](ActivityCurrencyUI& window) { window.type = vActivityType; }, {.once = true});
  }
  void OnStarted() override;

 private:
  int type = General;
};
