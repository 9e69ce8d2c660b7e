// The checkpoint of a level that its players come back at.
#pragma once

#include "engine/base/ref.h"

class SceneObject;

class ReviveActiva {
 public:
  static inline Ref<SceneObject> Point;  // the latest that was reached
};
