// A way through a scene that its object travels: a camera's flight, a vehicle's round.
#pragma once

#include <vector>

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "engine/scene/tween.h"

class Path : public Component {
 public:
  std::vector<Vec3> points;  // in the world, without the start
  float duration = 1;        // seconds for a whole pass
  EaseKind ease = Linear;
  int loops = 1;  // -1: without end
  bool playsAtOnce = false;
  Event<> ended;

  void Play();
  void Kill();
  bool Playing() const { return tween.Playing(); }

  void OnStarted() override;
  FIELDS(points, duration, ease, loops, playsAtOnce)

 private:
  Tween tween;
};
