// The last ten seconds of a fight, in large digits.
#pragma once

#include "ui/UILogic.h"

class CountdownUI : public UISingleton<CountdownUI> {
 public:
  // Shows what `left` says, in seconds, and stands still with it. The action comes when nothing is left.
  static void Show(std::function<float()> left, std::function<void()> action);
  // Something else has ended the fight. Clocks differ a little: in the last second, it was the time.
  void Stop();

  void OnStarted() override;

 private:
  Routine Count();
  void Pop(int digit);
  std::function<float()> _left;
  std::function<void()> _action;
};
