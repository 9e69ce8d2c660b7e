// The areas of the game to choose from.
#pragma once

#include "ui/UILogic.h"

class Server2UI : public UISingleton<Server2UI> {
 public:
  static void Show();
  void OnStarted() override;
};
