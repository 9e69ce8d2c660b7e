// What shows that a body has weight. Its speed changes within a frame; it leans into that, and when it starts or stops
// it kicks up what it runs on.
#pragma once

#include <optional>

#include "engine/base/maths.h"

class Weight {
 public:
  void Feel(Vec3 place, bool walks);  // each frame
  Vec3 Lean() const;                  // degrees towards where it leans, in the world
  std::optional<Vec3> Skid();         // the way of what it kicks up; once for each sudden start or stop

 private:
  Vec3 stood{0}, speed{0}, pace{0};  // where it was in the last frame; metres a second, now and of late
  double changed = -1, since = -1;   // when the stick was taken or let go; the same while that is news
  bool walked = false;
};
