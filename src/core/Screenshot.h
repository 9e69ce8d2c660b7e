// Takes the map pictures of the battle royale: what its camera sees, as a file named after the scene.
#pragma once

#include <memory>

#include "engine/scene/component.h"

class Camera;
class Texture;

class Screenshot : public Component {
 public:
  Ref<Camera> RenderCamera;
  std::shared_ptr<Texture> CaptureCamera() const;
  FIELDS(RenderCamera)
};
