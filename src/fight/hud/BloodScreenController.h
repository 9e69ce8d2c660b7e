// The ink on the screen of who is hurt.
#pragma once

#include "data/TeamColours.h"
#include "engine/scene/component.h"

class BloodScreenController : public Component {
 public:
  static inline Ref<BloodScreenController> Instance;
  QxColor OClor;
};
