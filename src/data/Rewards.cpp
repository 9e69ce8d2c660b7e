/*
 * Reads reward texts into lists, either with one "#" that divides the whole text (ReadRewards) or
 * with one inside each element (RewardData).
 */
#include "data/Rewards.h"

std::vector<RewardShowData> ReadRewardList(const Cell& cell, std::string_view between, std::string_view within,
                                           bool skipShort) {
  std::vector<RewardShowData> list;
  for (const Cell& piece : cell.Split(between)) {
    const Cells numbers = piece.Split(within);
    // Without this, a piece such as "3001,5" would go on to ask for a third number it doesn't
    // have.
    if (skipShort && numbers.size() < 3) continue;
    list.push_back({numbers[0].Int(), numbers[1].Int(), numbers[2].Int()});
  }
  return list;
}

SexRewards ReadRewards(const Cell& cell, RewardForm form) {
  const Cells sides = cell.Split("#");
  const auto read = [&](const Cell& side) {
    return form.lenient ? ReadRewardList(side, Semicolons, Commas, true) : ReadRewardList(side);
  };
  SexRewards rewards{read(sides[0]), {}};
  if (form.lenient) {
    // Only exactly two sides count as a pair: "a", but also "a#b#c", gives the woman the man's
    // part.
    rewards.woman = read(sides[sides.size() == 2 ? 1 : 0]);
  } else if (form.needsBoth || sides.size() > 1) {
    rewards.woman = read(sides[1]);
  }
  // "a#b#c" gives the woman b, then c.
  for (size_t i = 2; form.moreForWoman && i < sides.size(); ++i)
    for (const RewardShowData& more : read(sides[i])) rewards.woman.push_back(more);
  return rewards;
}

void RewardData::SetRewardList(int vSex) {
  if (vSex == mSex) return;
  // Stays -1 until the whole text is read, so that a call after a fault reads again instead of
  // keeping half a list.
  mSex = -1;
  mData.clear();
  if (mReward.empty()) return;
  for (const Cell& element : Cell("reward", mReward).Split(";")) {
    const Cells sides = element.Split("#");
    // An element without "#" serves both sexes; otherwise 1 picks the first side and 2 the second.
    // "3001,5,0;2001,1,7#2002,1,7" gives a woman 3001 and 2002.
    const Cells numbers = sides[sides.size() < 2 ? 0 : static_cast<size_t>(vSex - 1)].Split(",");
    mData.push_back({numbers[0].Int(), numbers[1].Int(), numbers[2].Int()});
  }
  mSex = vSex;
}
