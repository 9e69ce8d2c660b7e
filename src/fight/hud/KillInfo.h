// Tells the player whom he beat: in words, and by a flag over the beaten one.
#pragma once

#include <string>

#include "ui/UILogic.h"

class PlayerControllerManager;

class KillInfo {
 public:
  static void Show(const std::string& name);
};

// Stays until he is back, or the fight is over.
class KillFlag : public UISingleton<KillFlag> {
 public:
  static constexpr int LateOrder = 20;  // after the camera
  static void Show(SceneObject& target);
  void OnLateFrame() override;

 private:
  Ref<PlayerControllerManager> pcm;
};
