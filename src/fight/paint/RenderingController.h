// Knows whether its object was drawn lately.
#pragma once

#include "engine/render/renderers.h"

class RenderingController : public Component {
 public:
  bool isRenderObject = false;  // since the frame before
  void OnFrame() override;
  FIELDS()
};
