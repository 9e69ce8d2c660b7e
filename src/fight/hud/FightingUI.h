// The screen of every fight but battle royale.
#pragma once

#include "fight/hud/FightBaseUI.h"

class FightingUI {
 public:
  static void Show();
};
