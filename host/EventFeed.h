// The events that the servers hold, and the numbers that go with them, as the login reply carries them.
#pragma once

#include <cstdint>

#include "engine/base/json.h"

namespace host {

// Each event lasts some days and then begins anew, always at midnight; the first time on the day of `firstDay`. Both in
// Unix seconds. {"activityTimeList", "activityConditionList", "baseConfigList"}
Json EventFeed(int64_t firstDay, int64_t now);

}  // namespace host
