// The words with which a fight begins, and what comes after them.
#pragma once

#include "ui/UILogic.h"

class ReadyGo : public UISingleton<ReadyGo> {
 public:
  // Seconds for a letter and for their leap; after them comes the word, and with it the fight.
  static constexpr float Step = 0.4f, Leap = 0.3f, UntilGo = 5 * Step + Leap;
  static void Show(std::function<void()> action = {});
  void OnStarted() override;

 private:
  Routine Spell();
  std::function<void()> _action;
};
