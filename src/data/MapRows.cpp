#include "data/MapRows.h"

void LevelMapData::Init() {
  if (reward.empty()) return;
  SexRewards rewards = ReadRewards({"reward", reward}, {.moreForWoman = true});
  std::ranges::move(rewards.man, std::back_inserter(_m_reward_Man));
  std::ranges::move(rewards.woman, std::back_inserter(_m_reward_Women));
}

Vec3 MapPaintData::Point(std::string_view column, std::string_view text) {
  const Cells parts = Cell(column, text).Split(",");
  return {parts[0].Float(), parts[1].Float(), parts[2].Float()};
}
