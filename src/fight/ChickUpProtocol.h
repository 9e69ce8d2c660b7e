// What the own fighter of a battle royale sends with each frame.
#pragma once

#include <vector>

#include "data/CharacterRecords.h"

class ChickUpProtocol {
 public:
  static inline std::vector<DTSItem> DtsChangeItemCache;  // changes of items that the next message takes along
  static inline int16_t UpClientClock = 0;                // number of the last message
  static inline std::vector<int16_t> toBackClientClock;   // messages whose changes of items are not confirmed yet
};
