// What a client tells in tower push: as elsewhere, but for ink, and whom the towers hit.
#pragma once

#include "fight/link/MightUpProtocol.h"

struct GuardHitData {
  uint8_t MonsterLoc = 0;  // the tower's place among all
  uint8_t UserLoc = 0;     // a seat
};

struct TowerUpProtocol : MightUpProtocol {
  std::vector<GuardHitData> GuardHitDatas;

  const char* Command() const override { return "TowerDataForward"; }
  Bytes ToRightAlignByteArray() const override;
  bool FromBytes(std::span<const uint8_t> bytes) override;

 private:
  void Pass(auto& queue);
};
