// A level is lost: a word about it, then the results.
#pragma once

#include "ui/UILogic.h"

class PVEFightLose : public UISingleton<PVEFightLose> {
 public:
  static constexpr float Lasts = 4;  // seconds
  static void Show();
  void OnStarted() override;
};
