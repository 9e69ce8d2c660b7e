// Messages between the clients of a fight, as bytes: the id of their kind, then the values.
#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/net/bytes.h"

struct BaseMessage;

class InFightMessages {
 public:
  static Bytes WriteCmd(const BaseMessage& message);
  // Null when it is malformed or of a kind that nobody knows.
  static std::shared_ptr<BaseMessage> Read(std::span<const uint8_t> bytes);
  // Those of one fighter that travel together.
  struct Packet {
    int sender = 0;
    std::vector<std::shared_ptr<BaseMessage>> messages;
  };
  static Packet ReadAll(std::span<const uint8_t> bytes);
};
