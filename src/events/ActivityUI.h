// What everybody gets for being there: gifts for levels, signing in, and the running events after them.
#pragma once

#include "events/ActivityCurrencyUI.h"

class ActivityUI : public UISingletonMono<ActivityUI, ActivityCurrencyUIMono> {
 public:
  ActivityUI() { UIType = UITypes::界面; }
  static void Show();
  void OnStarted() override;
};
