// The car of the transport battle.
#pragma once

#include "engine/scene/component.h"

class TransportController : public Component {
 public:
  static inline Ref<TransportController> Instance;  // in that mode only
};
