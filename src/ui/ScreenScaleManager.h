// Keeps its node clear of the notch of some phone screens.
#pragma once

#include "engine/scene/component.h"

class ScreenScaleManager : public Component {
 public:
  static inline Vec2 offset{0};  // the safe-area margin, left and right; backgrounds reach back out by it
  void OnCreated() override;
};
