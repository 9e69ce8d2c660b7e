#include "fight/settlement/LosingStreak.h"

#include <algorithm>

void LosingStreak::Count(bool won) { defeats = won ? 0 : defeats + 1; }

int LosingStreak::LevelOfOpponents(int usual) {
  constexpr int Bearable = 1, Easiest = 2;  // the first level is for newcomers: its robots play otherwise
  return std::min(usual, std::max(Easiest, usual - std::max(0, defeats - Bearable)));
}
