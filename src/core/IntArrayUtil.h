// Small numbers travel in hundredths.
#pragma once

#include "engine/base/maths.h"

class IntArrayUtil {
 public:
  static int FloatToInt100Multiple(float value) { return Truncate(value * 100.0f); }
  static float Int100MultipleToFloat(int value) { return static_cast<float>(value) * 0.01f; }
  // Between -327.68 and 327.67; beyond that only the low 16 bits are left.
  static int16_t FloatToShor100Multiple(float value) { return static_cast<int16_t>(FloatToInt100Multiple(value)); }
  static float short100MultipleToFloat(int16_t value) { return Int100MultipleToFloat(value); }
};
