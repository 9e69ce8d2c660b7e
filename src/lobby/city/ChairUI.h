// Over the square while the player sits: he looks around himself, chats, and gets up.
#pragma once

#include "ui/UILogic.h"

class ChairUI : public UISingleton<ChairUI> {
 public:
  ChairUI() { UIType = UITypes::界面; }
  static void Show();
  void OnStarted() override;
};
