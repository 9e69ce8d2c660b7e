// How far the player is with signing in this month, read anew at each redraw.
#pragma once

#include <vector>

#include "events/Goals.h"

struct MonthSign {
  int count = 0;             // days signed this month
  bool today = false;        // today is among them
  std::vector<Goal> days;    // one for each day of the month; the next one is ready until today is signed
  std::vector<Goal> series;  // for so many days in all; what they give stands in a gift bag

  static MonthSign Now();
};
