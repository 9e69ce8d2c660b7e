// One stamp of ink, as others are told of it.
#pragma once

#include <cstdint>

struct PiexlIndex {
  int16_t indexX = 0, indexY = 0;  // the pixel in its middle
  int16_t textureIndexInList = 0;  // the picture's place among those of the map
  uint8_t colorByte = 0;           // the painter's seat
  uint8_t round = 0;               // pixels around the middle one
  bool operator==(const PiexlIndex&) const = default;
};
