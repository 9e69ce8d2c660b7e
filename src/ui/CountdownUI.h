// The last ten seconds of a fight, in large digits on its clock.
#pragma once

#include "ui/UILogic.h"

class CountdownUI : public UISingleton<CountdownUI> {
 public:
  // The action comes when nothing is left. Shows what `left` says, in seconds, and stands still with it; without that,
  // ten seconds. It covers the clock, if there is one.
  static void Show(std::function<void()> action, std::function<float()> left = {}, Ref<SceneObject> clock = {});
  // Something else has ended the fight. Clocks differ a little: in the last second, it was the time.
  void Stop();

  void OnStarted() override;

 private:
  Routine Count();
  void Pop(int digit);
  Ref<SceneObject> shown;
  Ref<SceneObject> _clock;
  std::function<float()> _left;
  std::function<void()> _action;
};
