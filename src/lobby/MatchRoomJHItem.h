// A button for a gesture in the walkable lobby.
#pragma once

class MatchRoomJHItem {
 public:
  static inline double NextCanClickTime = 0;  // game time
};
