// Signing in: seven days, a reward each. The server knows which day it is.
#pragma once

#include "events/DayRewardMono.h"

class ActSignWeekUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> BackBtn, StateBtn;
  Ref<Image> LampImg;  // the dark before the lamp is on
  std::vector<Ref<DayRewardMono>> ActSignWeekItem;
  FIELDS_AFTER(UIMonoBase, BackBtn, StateBtn, LampImg, ActSignWeekItem)
};

class ActSignWeekUI : public UISingletonMono<ActSignWeekUI, ActSignWeekUIMono> {
 public:
  ActSignWeekUI() { UIType = UITypes::界面; }
  static void Show();
  void OnStarted() override;

 private:
  void Ask();
  void Draw();
  void Sign();
  Routine LampEff();
  int week = 1, day = 0;  // 0 until the server has told
  bool isSign = false;
};
