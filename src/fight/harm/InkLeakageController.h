// A drop that a gun or a bubble loses: flies a short way, falls, and leaves a little ink.
#pragma once

#include "fight/harm/BaseHarmController.h"

class InkLeakageController : public BaseHarmController {
 public:
  static void Leave(PlayerControllerManager& fighter, Vec3 from, Vec3 endPos, float flySpeed);
  void OnFrame() override;
  FIELDS()

 private:
  Ref<PlayerControllerManager> owner;
  Vec3 speed{0};
  float downSp = 0, time = 0;  // `time`: of straight flight
};
