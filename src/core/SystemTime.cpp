/*
 * Keeps the server's time as a difference to the device's clock, so it runs on between syncs.
 * Until the first sync it equals the device's time.
 */
#include "core/SystemTime.h"

#include <chrono>

static int64_t DeviceTime() {
  using namespace std::chrono;
  return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

int64_t SystemTime::syncTimeMillis() { return DeviceTime() + offset; }
int64_t SystemTime::syncTimeSecond() { return syncTimeMillis() / 1000; }

void SystemTime::syncTimeLong(int64_t unixMilliseconds) { offset = unixMilliseconds - DeviceTime(); }
