// The screen of who only looks on.
#pragma once

#include "fight/hud/FightingUI.h"

class WatchFightUI : public FightingUI {
 public:
  static void Show();
  void OnStarted() override;

 protected:
  int PlaceOfHead(const RoomUserInfo& seat) const override;
};
