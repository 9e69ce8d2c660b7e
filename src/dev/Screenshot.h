// Takes the map pictures of the battle royale: what its camera sees, as a file named after the scene.
#pragma once

#include <memory>

#include "dev/DebugPanel.h"

class Camera;
class Texture;

class Screenshot : public DebugPanel {
 public:
  Ref<Camera> RenderCamera;
  std::shared_ptr<Texture> CaptureCamera() const;
  void OnStarted() override;
  FIELDS(RenderCamera)
};
