// Which events are on, by the server's clock, and which conditions they list.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/TimeAction.h"
#include "data/ActivityRows.h"

bool Runs(const ActivityTime& row);
const ActivityTime* RunningEvent(ActivityTimeType type);  // the first of its kind; null while none runs
std::vector<int> ListedConditions(const ActivityTime& row);

bool DoubleExperience();  // whether fights bring twice as much now
float GiftRebate();       // what the events of the day leave of a present's price, 1 for all of it

std::string EventDate(DateTime time);  // "2026.12.23"
// "2026.12.23 ~ 2027.01.06"; empty when a date can't be read
std::string EventDates(const ActivityTime& row);
// Until when a race's places are paid: for some days after its end, "1;3" three of them.
std::optional<DateTime> RaceClaimEnd(const ActivityTime& race);
std::string EventTimeLeft(const ActivityTime& row);  // "3天4小时"
