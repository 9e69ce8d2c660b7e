// On a camera's object: scenery has no body that the eye could go round, and opens along the line of sight to what it
// looks at.
#pragma once

#include "engine/scene/component.h"

class Cutaway : public Component {
 public:
  Vec3 seen{0};     // where the line of sight ends
  float clear = 0;  // metres round it there, twice as many at the eye; 0: scenery is drawn as it is
  FIELDS()
};
