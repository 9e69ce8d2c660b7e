// On a camera's object: walls between its eye and what it looks at aren't drawn, nor is anything behind them, so that
// the eye may lie beyond them. Only their footprint is seen.
#pragma once

#include <vector>

#include "engine/scene/component.h"

class Cutaway : public Component {
 public:
  struct Wall {
    Vec3 point{0}, normal{0};  // of its face
  };
  std::vector<Wall> walls;  // up to two
  Vec3 place{0};            // what is to be seen; floors are at its height or below
  float reach = 0;          // metres round it
  FIELDS()
};
