// Over a team's room while a match is looked for: how long that takes, and the owner's way to stop it.
#pragma once

#include "ui/UILogic.h"

class MarryUI : public UISingleton<MarryUI> {
 public:
  MarryUI() { UIType = UITypes::界面; }
  static void Show();
  void OnStarted() override;
  void OnFrame() override;

 private:
  Routine ChangRang();
  float now = 0;  // seconds
};
