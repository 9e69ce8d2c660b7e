// Shows its pictures in turn, without end.
#pragma once

#include <vector>

#include "engine/scene/component.h"

class PictureCycle : public Component {
 public:
  std::vector<Ref<SceneObject>> pictures;
  int speed = 2;  // frames for each but the last, which stays for one

  void OnFrame() override;
  FIELDS(pictures, speed)

 private:
  int frame = 0;
};
