// On a camera's object: nothing hides what it looks at. Walls in between aren't drawn, nor is anything behind them, so
// that the eye may lie beyond them; only their footprint is seen. Scenery has no body that the eye could go round: it
// opens along the line of sight.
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
  Vec3 seen{0};             // where the line of sight ends
  float clear = 0;          // metres round it there, twice as many at the eye; 0: scenery is drawn as it is
  FIELDS()
};
