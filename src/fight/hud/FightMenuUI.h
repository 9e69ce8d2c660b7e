// The way out of a running fight, and to the settings. The fight goes on behind it.
#pragma once

#include "ui/UILogic.h"

class FightMenuUI : public UISingleton<FightMenuUI> {
 public:
  static bool HasFight();  // one that can be left: it has loaded, and isn't over
  static void Show();
  static void AskToLeave();
  static inline std::function<void()> skipLesson;  // set while one is taught: the way out leads there
  void OnStarted() override;
  void OnFrame() override;
};
