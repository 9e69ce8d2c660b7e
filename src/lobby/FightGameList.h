// The lists of fight styles and maps.
#pragma once

#include "core/GameEnums.h"

class FightGameList {
 public:
  // What the player chose before there was a room; sent once the room is there.
  static inline FightStyle gFightStyle = FightStyle::默认;
  static inline int gMapId = 0;
};
