// A curve for things that fly. Its points can be moved while somebody is under way.
#pragma once

#include "engine/base/maths.h"

class Bezier {
 public:
  // Start and end; each handle is seen from its own end.
  Vec3 p0, p1, p2, p3;

  // 0 is the start, 1 the end.
  Vec3 GetPointAtTime(float t) const {
    const Vec3 c = 3.0f * p1, b = 3.0f * ((p3 + p2) - (p0 + p1)) - c, a = p3 - p0 - c - b;
    return p0 + ((a * t + b) * t + c) * t;
  }
};
