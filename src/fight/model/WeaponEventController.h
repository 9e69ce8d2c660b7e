// The looks of a held weapon: ink on the brush, its effects.
#pragma once

#include "engine/scene/component.h"

class WeaponEventController : public Component {
 public:
  virtual void BrushNotInk() {}
  virtual void BrushHaveInk() {}
  virtual void ActiveBrushEffect(bool) {}
};
