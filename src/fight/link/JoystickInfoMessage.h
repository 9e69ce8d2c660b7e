// Sticks, as clients with a direct link tell them.
#pragma once

#include "engine/base/maths.h"
#include "engine/net/bytes.h"
#include "fight/fighter/FightEnums.h"

struct JoystickInfoMessage {
  JoystickState joy = JoystickState::无操作;
  Vec2 v{0};
  void Serialize(ByteWriter& writer) const;
  void Deserialize(ByteReader& reader);
};

// Both of a fighter.
struct FightingMessage {
  JoystickState j1 = JoystickState::无操作, j2 = JoystickState::无操作;
  void Serialize(ByteWriter& writer) const;
  void Deserialize(ByteReader& reader);
};
