// What a rank battle did to the player's step.
#pragma once

#include "ui/UILogic.h"

class CountingBar;

class RankResultExpMono : public UIMonoBase {
 public:
  Ref<CountingBar> Bar;
  Ref<UIWrapper> Step, Back;
  FIELDS_AFTER(UIMonoBase, Bar, Step, Back)
};

class RightFightResultExp2 : public UISingletonMono<RightFightResultExp2, RankResultExpMono> {
 public:
  static void Show(std::function<void()> next);
  void OnStarted() override;

 private:
  void ShowExpAndStep();
  void ShowStep(int step);
  std::function<void()> callBack;
};
