// What the player wore until its time ran out: rooms tell him, one piece after the other.
#pragma once

#include <functional>

#include "engine/scene/component.h"

class OutTimeItems {
 public:
  static void Tell(Component& window, std::function<void()> redraw);

 private:
  static Routine TellEach(std::function<void()> redraw);
};
