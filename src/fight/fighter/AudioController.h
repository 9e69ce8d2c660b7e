// The sounds of a fighter's steps and strokes.
#pragma once

#include "engine/scene/component.h"

class PlayerControllerManager;

class AudioController : public Component {
 public:
  void Init(PlayerControllerManager&) {}
  void UpdateModel() {}
  FIELDS()
};
