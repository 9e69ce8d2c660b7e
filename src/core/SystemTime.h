// The server's clock: the device's one and its difference to the last time that the server told.
#pragma once

#include <cstdint>

class SystemTime {
 public:
  static int64_t syncTimeMillis();  // Unix time
  static int64_t syncTimeSecond();
  static void syncTimeLong(int64_t unixMilliseconds);

 private:
  static inline int64_t offset = 0;
};
