// Gifts for a new player's first seven days. The figure tries on what the chosen day gives.
#pragma once

#include "events/DayRewardMono.h"
#include "figures/TryOn.h"

class ActLoginWeekMono : public UIMonoBase {
 public:
  Ref<UIWrapper> Back;
  Ref<SceneObject> ArrowImgTrf;  // points at the figure
  Ref<TryOn> InfoModelImg;
  Ref<Text> InfoLeftLoginDay;
  std::vector<Ref<DayRewardMono>> mDays;
  FIELDS_AFTER(UIMonoBase, Back, ArrowImgTrf, InfoModelImg, InfoLeftLoginDay, mDays)
};

class ActLoginWeekUI : public UISingletonMono<ActLoginWeekUI, ActLoginWeekMono> {
 public:
  ActLoginWeekUI() { UIType = UITypes::界面; }
  static void Show();
  void OnStarted() override;

 private:
  void RefreshInfo();
  void Press(int index);
  void Present(int index);
  std::vector<Goal> days;
  Ref<SceneObject> sevenDayEff;  // on the last one, until it was taken
};
