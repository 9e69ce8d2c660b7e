// The super jump: over the map to a chosen point. Enabled while it lasts.
#pragma once

#include "engine/scene/component.h"

class PlayerControllerManager;

class FlyController : public Component {
 public:
  void Init(PlayerControllerManager&) {}
  void Fly(Vec3 target);
  FIELDS()
};
