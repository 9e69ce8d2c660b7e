// For developers: a button that shakes a camera.
#pragma once

#include "dev/DebugPanel.h"
#include "engine/base/maths.h"

class Camera;

class ShakeCamera : public DebugPanel {
 public:
  Ref<Camera> curCamera;
  float radio = 0.2f;  // metres to either side
  void OnStarted() override;
  void OnFrame() override;
  FIELDS(curCamera, radio)

 private:
  int shakeCount = 0;  // frames that are left
  Vec3 mCurPos{0};     // where it stood
};
