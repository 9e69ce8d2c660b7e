// Friends ask the player along: one question at a time, and never on top of what greets him in the lobby.
#pragma once

#include "engine/base/json.h"

class Invitations {
 public:
  static void Come(const Json& invitation);
  static bool AreWaiting();  // for their turn, or for an answer
};
