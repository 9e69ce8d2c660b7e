// A bubble that lies where it burst.
#pragma once

#include "engine/scene/component.h"

class PaoPaoMarkController : public Component {
 public:
  virtual void RemoveSignAsHuixuan() {}  // can't be called back any more
};
