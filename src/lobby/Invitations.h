// Friends ask the player along: one question at a time.
#pragma once

#include "engine/base/json.h"

class Invitations {
 public:
  static void Come(const Json& invitation);
};
