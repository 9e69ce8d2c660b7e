// Clouds of smoke, for those who have no screen that they could cover.
#pragma once

#include "engine/base/maths.h"

struct Smoke {
  // Nobody of that side looks into this place, or out of it.
  static bool Hides(Vec3 place, int group);
};
