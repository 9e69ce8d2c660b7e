// The lobby's scene: the player's own figure on its stand, and the window over it.
#pragma once

#include "engine/scene/component.h"

class ZhuchengController2D : public Component {
 public:
  Ref<SceneObject> stand;
  FIELDS(stand)
  void OnStarted() override;

 private:
  void Dress();
  Ref<SceneObject> figure;
};
