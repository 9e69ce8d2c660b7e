// One shared source of chance. Tests seed it.
#pragma once

#include <cstdint>

#include "engine/base/maths.h"

class Random {
 public:
  static void Seed(uint64_t seed);
  // In [from, to); `from` when the range is empty.
  static int Range(int from, int to);
  // In [from, to].
  static float Range(float from, float to);
  // In [0, 1).
  static double Value();
  static Vec3 OnUnitSphere();
  static Vec3 InUnitSphere();
};
