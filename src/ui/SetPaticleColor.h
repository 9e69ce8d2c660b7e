// Tints an effect once: its particles, trails and shapes.
#pragma once

#include "engine/scene/component.h"

class SetPaticleColor : public Component {
 public:
  Colour WillColor;
  void SetWillColor(Colour colour);
};
