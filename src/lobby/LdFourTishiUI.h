// Tells a player that there are brawls, and leads there.
#pragma once

#include "ui/UILogic.h"

class LdFourTishiUI : public UISingleton<LdFourTishiUI> {
 public:
  LdFourTishiUI() { UIType = UITypes::界面; }
  static void Show();
  void OnStarted() override;
};
