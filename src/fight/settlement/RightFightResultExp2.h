// What a rank battle did to the player's step.
#pragma once

#include "ui/UILogic.h"

class CountingBar;

class RankResultExpMono : public UIMonoBase {
 public:
  Ref<CountingBar> Bar;
  Ref<UIWrapper> Step, Back;
  Ref<Text> Name, Points, Series;  // of the step; won or lost; in a row
  FIELDS_AFTER(UIMonoBase, Bar, Step, Back, Name, Points, Series)
};

class RightFightResultExp2 : public UISingletonMono<RightFightResultExp2, RankResultExpMono> {
 public:
  static void Show(std::function<void()> next);
  void OnStarted() override;

 private:
  void ShowExpAndStep();
  void ShowStep(int step);
  void ShowNewStep();
  std::function<void()> callBack;
};
