// Follows the player over the square. It can go up to somebody, and comes back by itself when the window that was
// opened there has gone.
#pragma once

#include "engine/scene/component.h"

class CameraIn2DZhucheng : public Component {
 public:
  static inline Ref<CameraIn2DZhucheng> Instance;
  Ref<SceneObject> target;
  float heading = 0;  // degrees: where it looks
  void Turn(float degrees) { (seated ? around : heading) += degrees; }
  // Before `whom`, who is as tall as that, at a distance; below 0 it looks past him, over his right shoulder.
  void Approach(const Ref<SceneObject>& whom, float height, float distance);
  void SetSitCam(const Ref<SceneObject>& whom);  // before whom sits, from a little above; to turn goes round him
  void Return() { closeTo = seated = nullptr; }
  bool IsClose() const { return static_cast<bool>(closeTo); }

  void OnCreated() override { Instance = this; }
  void OnLateFrame() override;
  FIELDS(heading)

 private:
  Ref<SceneObject> closeTo, seated;
  float closeHeight = 0, closeDistance = 0;
  float around = 0;  // degrees
  bool isPlaced = false;
};
