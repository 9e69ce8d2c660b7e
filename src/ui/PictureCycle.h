// Shows its pictures in turn, without end.
#pragma once

#include <vector>

#include "engine/scene/component.h"

class PictureCycle : public Component {
 public:
  std::vector<Ref<SceneObject>> pictures;
  int speed = 2;  // frames for each

  void OnFrame() override;
  FIELDS(pictures, speed)

 private:
  size_t shown = 0;
  int frame = 0;
};
