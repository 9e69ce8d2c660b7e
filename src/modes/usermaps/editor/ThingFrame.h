// Bright edges around the thing that the editor's panel speaks of.
#pragma once

#include "engine/base/ref.h"

class SceneObject;

class ThingFrame {
 public:
  void Show(const Ref<SceneObject>& thing);  // empty: around nothing

 private:
  Ref<SceneObject> frame;
};
