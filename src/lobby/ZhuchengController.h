// The older lobby, a city to walk in. It exists only while its scene is shown.
#pragma once

#include "engine/scene/component.h"

class ZhuchengController : public Component {
 public:
  static inline Ref<ZhuchengController> Instance;
  Ref<Component> CCityShadow;  // shown unless effects are low

  void OnCreated() override;
};
