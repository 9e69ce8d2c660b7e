// The season's badge as it stands. A value: read it anew whenever money, rewards or tasks changed.
#pragma once

#include <optional>
#include <vector>

#include "data/RewardRows.h"

struct BadgeState {
  int season = 0;                        // whose levels and tasks hold; 0: none runs
  std::vector<const TrinketLv*> levels;  // of the season, the first one first
  int level = 0, exp = 0, nextExp = 1;
  bool hasCard = false;  // the premium rewards are open

  static BadgeState Now();

  bool Has(const TrinketLv& row, bool free) const;  // was claimed
  bool CanClaim(const TrinketLv& row, bool free) const;
  const std::vector<RewardShowData>& Rewards(const TrinketLv& row, bool free) const;
  struct Reward {
    const TrinketLv* row;
    bool free;
  };
  std::optional<Reward> Next() const;  // the first one that can be claimed
  // Of all levels reached, what wasn't claimed.
  std::vector<RewardShowData> Unclaimed(bool free, bool premium) const;

  // Of this week, or of the whole season; finished ones last.
  std::vector<const TrinketTask*> Tasks(bool weekly) const;
  static bool IsDone(const TrinketTask& task);
  static RewardShowData RewardOf(const TrinketTask& task);
};
