// The guide through the lobby.
#pragma once

#include "core/GameEnums.h"

class NewGuiderUI {
 public:
  static bool IsOpen() { return false; }
  static void FightFirst();                                            // the tutorial's first fight
  static void CreateGuiderRoom(RoomMatchType kind, FightStyle style);  // a room on this client
};
