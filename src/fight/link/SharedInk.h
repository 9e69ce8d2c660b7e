// The ink of a fight between people. Who runs a fighter paints for it, and tells the others each stamp. Where stamps
// meet, the later one lies on top, whichever arrived first: in the end everybody sees the same ink.
#pragma once

#include <cstdint>
#include <vector>

#include "data/PiexlIndex.h"
#include "fight/skills/SkillMessage.h"

class PlayerInfo;
struct InkSpot;

struct InkMessage : BaseMessage {
  uint32_t moment = 0;             // milliseconds of the server's clock
  std::vector<PiexlIndex> stamps;  // the seat is left out: all are of who sends them
};

class SharedInk {
 public:
  static constexpr int MostAround = 22;  // pixels, of one stamp
  // Whether another client paints for him what landed here. Where one never tells of ink, each of the others does, from
  // what it sees.
  static bool IsToldByOthers(const PlayerInfo& painter);
  static bool HasTold(const PlayerInfo& painter);  // that client, in this fight: no need to look where his ink lands
  // Of a fighter that this client runs. `moment`: of the server's clock.
  static void Paint(const InkSpot& spot, PlayerInfo& painter, uint32_t moment);
  static void Take(const InkMessage& message, const PlayerInfo& painter);
};
