// The pot beside the own ink-fish: it fills while the fish swims in its team's ink.
#pragma once

#include "engine/scene/tween.h"
#include "ui/UILogic.h"

class PotUI : public UISingleton<PotUI> {
 public:
  static bool IsOpen() { return static_cast<bool>(Instance); }
  static void Show(bool isShow);
  static void Close();
  void OnStarted() override;
  void OnFrame() override;

 private:
  Ref<UIWrapper> PotContext;
  Tween colorTween;
};
