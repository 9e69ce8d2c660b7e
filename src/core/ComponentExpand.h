// What components often need.
#pragma once

#include <functional>

#include "engine/scene/component.h"

class ComponentExpand {
 public:
  // At once when the time is 0. Never when the component's object ends or is switched off before.
  static Running WaitTimeStartCoroutine(Component& val, float time, std::function<void()> CallBack);
  static void SetActiveSafe(SceneObject& obj, bool value);
  static Routine WaitTimeRunAction(float WaitTime, std::function<void()> CallBack);
};

// What a scene object is to those who touch it; scenes set it.
enum class WaryerLayerType { Warter = 0, Train = 1 };
class WaryerLayerTypeController : public Component {
 public:
  WaryerLayerType type = WaryerLayerType::Warter;
  FIELDS(type)
};
