#include "data/RankRows.h"

#include <gtest/gtest.h>

// Ten points to each of three steps, five for a victory or a defeat, twice as much from the second victory in a row on.
TEST(RankTest, StepsRiseAndFall) {
  RankPlace::Steps.Add({.Grade = 0, .UpExp = 10, .WinExp = 5});
  for (const int step : {1, 2, 3}) RankPlace::Steps.Add({.Grade = step, .UpExp = 10, .WinExp = 5, .FailureExp = 5});
  RankPlace::Series.Add({.Rank = 0, .Win2 = 2});
  const struct {
    const char* name;
    RankPlace before;
    int series;
    RankPlace after;
    int won;
  } cases[] = {
      {"who has no step can't lose one", {0, 0}, -1, {0, 0}, 0},
      {"the first victory brings the first step", {0, 0}, 1, {1, 5}, 5},
      {"points go on into the next step", {1, 8}, 1, {2, 3}, 5},
      {"two in a row", {1, 0}, 2, {2, 0}, 10},
      {"back into the step before", {2, 2}, -1, {1, 7}, -5},
      {"nobody loses the first step", {1, 2}, -3, {1, 0}, -2},
      {"the last one fills up", {3, 8}, 1, {3, 10}, 2},
  };
  for (const auto& [name, before, series, after, won] : cases) {
    SCOPED_TRACE(name);
    const RankPlace now = before.After(series);
    EXPECT_EQ(now.step, after.step);
    EXPECT_EQ(now.points, after.points);
    EXPECT_EQ(now.PointsFrom(before), won);
  }
}
