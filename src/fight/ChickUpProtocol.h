// What a client tells in a battle royale.
#pragma once

#include "data/CharacterRecords.h"
#include "fight/link/MightUpProtocol.h"

struct ChickUpProtocol : MightUpProtocol {
  static inline std::vector<DTSItem> DtsChangeItemCache;  // changes of items that the player wants
  static inline std::vector<int16_t> toBackClientClock;   // messages whose changes of items are not confirmed yet
  static inline int16_t sentClock = 0;                    // of the last one

  std::vector<int16_t> toSendServerClock;  // of changes of items that have come from the server
  std::vector<DTSItem> DtsChangeItem;      // what somebody wants to change

  ChickUpProtocol() { PlayerAndRobotsAtLoc.resize(ChickMaxUser); }
  const char* Command() const override { return ::Command::ChickDataForward; }
  Bytes ToRightAlignByteArray() const override;
  bool FromBytes(std::span<const uint8_t> bytes) override;

 private:
  void Pass(auto& queue);
};
