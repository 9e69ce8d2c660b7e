// A line round something that the player can talk to or use, while he is near.
#pragma once

#include "engine/scene/component.h"

class NearOutline : public Component {
 public:
  static constexpr float Reach = 6;  // metres
  float width = 0.006f;
  void OnFrame() override;
  FIELDS(width)

 private:
  bool isShown = false;
};
