// Whether somebody has spoken to the player alone, and he hasn't read it yet.
#pragma once

struct UnreadChat {
  static inline bool waits = false;
};
