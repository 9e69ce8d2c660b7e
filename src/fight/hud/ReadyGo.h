// The words with which a fight begins, and what comes after them.
#pragma once

#include "ui/UILogic.h"

class ReadyGo : public UISingleton<ReadyGo> {
 public:
  static constexpr double UntilGo = 3;  // seconds to the second word, and with it the fight
  static void Show(std::function<void()> action = {});
  void OnStarted() override;

 private:
  Routine Spell();
  std::function<void()> _action;
};
