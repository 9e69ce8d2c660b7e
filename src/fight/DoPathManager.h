// Directs the fight's cameras: the way over the map, the killer, the own team.
#pragma once

#include "engine/base/ref.h"

class SceneObject;

class DoPathManager {
 public:
  static inline Ref<SceneObject> attackPlayer;  // the fighter that the camera shows
  static bool IsOpen() { return false; }        // in a fight
  static void SetCameraLookAt(bool on);
  static void ToView1();                      // the own team's start
  static void Follow(Ref<SceneObject> node);  // with the fight's camera
};
