// Which events are on, by the server's clock, and which conditions they list.
#pragma once

#include <string>
#include <vector>

#include "data/ActivityRows.h"

bool Runs(const ActivityTime& row);
const ActivityTime* RunningEvent(ActivityTimeType type);  // the first of its kind; null while none runs
std::vector<int> ListedConditions(const ActivityTime& row);

bool DoubleExperience();  // whether fights bring twice as much now
float GiftRebate();       // what the events of the day leave of a present's price, 1 for all of it

// "2026.12.23 ~ 2027.01.06"; empty when a date can't be read
std::string EventDates(const ActivityTime& row);
// The days after a race in which its places are paid: "1;3" three of them.
std::string RaceClaimDates(const ActivityTime& race);
std::string EventTimeLeft(const ActivityTime& row);  // "3天4小时"
