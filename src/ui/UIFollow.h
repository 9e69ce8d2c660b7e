// Keeps its node over an object of the scene.
#pragma once

#include "engine/scene/component.h"

class UIFollow : public Component {
 public:
  static constexpr int LateOrder = 20;  // after the camera
  Ref<SceneObject> target;
  Vec3 above{0};   // in the scene, from the object on
  float lift = 0;  // in units of the interface, on top of that
  void Follow();   // out of sight while its object is behind the camera, or there is none
  void OnLateFrame() override { Follow(); }
};

// On the node that holds such nodes with names on them: whoever is nearest has his right over his head, and the names
// that it would cover stand above it.
class NamesApart : public Component {
 public:
  static constexpr int LateOrder = UIFollow::LateOrder + 1;
  void OnLateFrame() override;
  FIELDS()
};
