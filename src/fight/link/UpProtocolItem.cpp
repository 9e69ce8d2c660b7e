#include "fight/link/UpProtocolItem.h"

// Of the degrees only the whole ones are counted in steps.
int16_t UpProtocolItem::AngleOf(float heading) {
  const float around = heading - 360 * std::floor(heading / 360), whole = std::trunc(around);
  return static_cast<int16_t>(Truncate((around - whole + std::fmod(whole, 360.0f) / 1.5f) * 100));
}
