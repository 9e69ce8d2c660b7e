// A level is lost: a word about it, then the way home.
#pragma once

#include "ui/UILogic.h"

class PVEFightLose : public UISingleton<PVEFightLose> {
 public:
  static void Show();
  void OnStarted() override;
};
