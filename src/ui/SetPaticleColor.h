// Tints an effect: its particles, trails and shapes.
#pragma once

#include "engine/scene/component.h"

class Visual;

class SetPaticleColor : public Component {
 public:
  bool IsDontChangeColor = false;  // this part of the effect, and all below it, has colours of its own
  FIELDS(IsDontChangeColor)
  Colour WillColor;
  void SetWillColor(Colour colour);

 private:
  static void Tint(Visual& visual, const Colour& colour);
};
