// The window of running events: those of one kind, or all that have no place of their own, before what everybody gets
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
  static constexpr int General = -1, LevelGifts = -2;  // the latter: General, at these
  ActivityCurrencyUI() { UIType = UITypes::界面; }
  // An ActivityTimeType, or one of those.
  static void Show(int vActivityType) {
    if (Instance) Instance->Close();  // it shows what it was opened for
    Open("activitycurrencyui", [=](ActivityCurrencyUI& window) { window.type = vActivityType; }, {.once = true});
  }
  void OnStarted() override;

 private:
  int type = General;
};
