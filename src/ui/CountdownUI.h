// The last ten seconds of a fight, in large digits.
#pragma once

#include "ui/UILogic.h"

class CountdownUI : public UISingleton<CountdownUI> {
 public:
  // Nothing while the result of the fight is shown.
  static void Show(std::function<void()> action);
  // Set by the fight's screens: whether the result is shown, and whether the count has to wait.
  static inline bool (*isSettled)() = nullptr;
  static inline bool (*isHeld)() = nullptr;

  void OnStarted() override;

 private:
  Routine Count();
  void Pop(int digit);
  std::function<void()> _action;
  int CoolTimes = 10;
};
