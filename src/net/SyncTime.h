// Sets the clock by the server's time and half of the way there and back, until it settles.
#pragma once

#include <cstdint>

#include "engine/base/ref.h"

class SyncTime : public Tracked {
 public:
  static SyncTime& Now();
  void syncTime();
  bool isSyncTime() const;
  // A time that comes along with something else counts only when the clock is wrong.
  void Hear(int64_t unixMilliseconds);

 private:
  void Ask();
  int syncCount = 0;
  bool settled = false, asks = false;
};
