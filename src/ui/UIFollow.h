// Keeps its node over an object of the scene.
#pragma once

#include "engine/scene/component.h"

class UIFollow : public Component {
 public:
  static constexpr int LateOrder = 20;  // after the camera
  Ref<SceneObject> target;
  void Follow();
  void OnLateFrame() override { Follow(); }
};
