// What a client tells ten times a second of the fighters that it runs: how they stand, and whom they hit.
#pragma once

#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "core/GameEnums.h"
#include "engine/net/game_object.h"
#include "fight/link/UpProtocolItem.h"
#include "net/FightLinkKeys.h"

// What one action of a fighter hit. The server knows what it costs.
struct HitData {
  uint8_t fromUserLoc = 0;  // the seat of who did it
  uint8_t SMsgIdx = 0;      // the number of what he did
  uint32_t toUserLocs = 0;  // whom it hit: a bit for each seat, the first one lowest
  int16_t SkillID = 0;      // its low 16 bits, as elsewhere in these records
  Centimetres EndPos;

  void setToUserLoc(int seat) { toUserLocs |= 1u << (seat - 1); }
  bool getToUserLoc(int seat) const { return toUserLocs >> (seat - 1) & 1; }
  static const Skill* SkillOf(int16_t told);  // null when there is none
  void Pass(auto& queue, bool isRoyale = false) {
    queue(fromUserLoc), queue(SMsgIdx);
    auto few = static_cast<uint8_t>(toUserLocs);
    auto many = static_cast<int32_t>(toUserLocs);
    isRoyale ? queue(many) : queue(few);
    toUserLocs = isRoyale ? static_cast<uint32_t>(many) : few;
    queue(SkillID);
    EndPos.Pass(queue);
  }
};

struct MightUpProtocol {
  static constexpr double Frequency = 0.0999;  // seconds between two records
  static constexpr size_t MostHits = 100;      // in one

  int16_t UpClientClock = 0;  // counts the records of this client
  std::vector<HitData> hitDatas;
  std::vector<std::optional<UpProtocolItem>> PlayerAndRobotsAtLoc{MightMaxUser};  // by seat
  bool isClear = false;  // the screen was cleared: a tool of developers

  static std::unique_ptr<MightUpProtocol> Make(FightStyle style);
  virtual ~MightUpProtocol() = default;
  virtual const char* Command() const {
    return ::Command::MightDataForward;
  }  // with which it travels, and its name there
  virtual Bytes ToRightAlignByteArray() const;
  virtual bool FromBytes(std::span<const uint8_t> bytes);  // false when they are malformed

 protected:
  void PassSeats(auto& queue) {
    for (auto& seat : PlayerAndRobotsAtLoc) {
      bool isThere = seat.has_value();
      queue(isThere);
      if (isThere && !seat) seat.emplace();
    }
  }
  void Each(auto pass) {
    for (auto& seat : PlayerAndRobotsAtLoc)
      if (seat) pass(*seat);
  }

 private:
  void Pass(auto& queue);
};
