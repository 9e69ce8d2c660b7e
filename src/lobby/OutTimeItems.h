// What the player wore until its time ran out: rooms tell him, one piece after the other.
#pragma once

#include "engine/scene/routine.h"

class OutTimeItems {
 public:
  static Routine Tell();
};
