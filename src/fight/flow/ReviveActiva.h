// A checkpoint of a level: lit by the first player who comes by. Players come back at the latest one.
#pragma once

#include "engine/scene/component.h"

class ReviveActiva : public Component {
 public:
  static inline Ref<SceneObject> Point;  // the latest that was reached
  bool IsReviveActiva = false;           // lit; the first one of a level is so from the start
  Ref<SceneObject> Effect;               // what shines then
  FIELDS(IsReviveActiva, Effect)
  void OnStarted() override;
  void OnFrame() override;

 private:
  void Light();
};
