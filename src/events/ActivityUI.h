// What everybody gets for being there, and below it the running events that have no place of their own.
#pragma once

#include "events/PanelHost.h"

class ActivityUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> Back;
  Ref<PanelHost> mPanels;
  FIELDS_AFTER(UIMonoBase, Back, mPanels)
};

class ActivityUI : public UISingletonMono<ActivityUI, ActivityUIMono> {
 public:
  ActivityUI() { UIType = UITypes::界面; }
  static void Show();
  void OnStarted() override;
  static bool TagGrade();  // whether a level's gift waits
  static bool TagSign();   // whether he hasn't signed in today
};
