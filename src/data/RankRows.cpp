/*
 * Works out how a fight moves a place on the ranking ladder, from the tables Steps and Series.
 * After takes a signed series, above 0 for wins and below for losses, scales the step's points by
 * Worth and carries excess or shortfall over to neighbouring steps.
 */
#include "data/RankRows.h"

#include <cmath>

namespace {

float Worth(int step, int series) {
  static constexpr std::pair<float RankAcquire::*, float RankAcquire::*> InARow[] = {
      {&RankAcquire::Win1, &RankAcquire::Lost1}, {&RankAcquire::Win2, &RankAcquire::Lost2},
      {&RankAcquire::Win3, &RankAcquire::Lost3}, {&RankAcquire::Win4, &RankAcquire::Lost4},
      {&RankAcquire::Win5, &RankAcquire::Lost5}, {&RankAcquire::Win6, &RankAcquire::Lost6}};
  const RankAcquire* own = nullptr;
  // The highest Rank not above the step wins, so a row also serves the steps up to the next row,
  // in whatever order they stand.
  for (const RankAcquire& row : RankPlace::Series)
    if (row.Rank <= step && (!own || row.Rank > own->Rank)) own = &row;
  if (!own || series == 0) return 1;
  // Longer runs stay at the sixth pair: a series of -8 is cut to 6, index 5, and gives Lost6.
  const auto& [victory, defeat] = InARow[std::min(std::abs(series), static_cast<int>(std::size(InARow))) - 1];
  return own->*(series > 0 ? victory : defeat);
}

int Rounded(int points, float worth) { return static_cast<int>(std::lround(static_cast<float>(points) * worth)); }

}  // namespace

int RankPlace::Full() const {
  const RankUp* const row = Steps.Find(step);
  return row ? row->UpExp : 0;
}

RankPlace RankPlace::After(int series) const {
  const RankUp* const row = Steps.Find(step);
  if (!row || series == 0) return *this;
  RankPlace next = *this;
  if (series > 0) {
    next.step = std::max(step, 1);
    next.points += Rounded(row->WinExp, Worth(step, series));
  } else {
    next.points -= Rounded(row->FailureExp, Worth(step, series));
  }
  // 120 points on a step of 100 become 20 on the next. On the last step the excess stays, for the
  // clamp below to cut.
  while (next.points >= next.Full() && Steps.Contains(next.step + 1)) {
    next.points -= next.Full();
    ++next.step;
  }
  // A defeat costs one step at most: -30 points above a step of 100 become 70 on it.
  if (next.points < 0 && next.step > 1) {
    --next.step;
    next.points += next.Full();
  }
  next.points = std::clamp(next.points, 0, next.Full());
  return next;
}

int RankPlace::PointsFrom(const RankPlace& before) const {
  const auto all = [](const RankPlace& place) {
    int points = place.points;
    // Steps below count in full, so 20 points on step 3 are worth steps 1 and 2 plus 20.
    for (int step = 1; step < place.step; ++step) points += RankPlace{step}.Full();
    return points;
  };
  return all(*this) - all(before);
}

int RankPlace::Coins(bool won) const {
  const RankUp* const row = Steps.Find(step);
  return !row ? 0 : won ? row->WinCoin : row->LostCoin;
}
