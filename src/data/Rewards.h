// What the player receives, as tables write it: "id,count,days;...", a man's and a woman's part on both sides of "#".
#pragma once

#include <string>
#include <vector>

#include "data/Cell.h"

struct RewardShowData {
  int ItemId = 0;
  int ItemNum = 0;
  int ItemTime = 0;  // days; below 1 for ever
  bool operator==(const RewardShowData&) const = default;
};

// A reward for a range of ranks or points.
struct IntervalRewardData {
  int min = 0, max = 0;
  std::vector<RewardShowData> datalist;
};

struct SexRewards {
  std::vector<RewardShowData> man, woman;
};

// The columns differ in what they allow.
struct RewardForm {
  bool needsBoth = false;     // both sides must be written
  bool moreForWoman = false;  // parts after the second "#" belong to the woman's, instead of nobody's
  bool lenient = false;       // Chinese separators count, short pieces are skipped, one side alone serves both
};
SexRewards ReadRewards(const Cell& cell, RewardForm form = {});
std::vector<RewardShowData> ReadRewardList(const Cell& cell, std::string_view between = ";",
                                           std::string_view within = ",", bool skipShort = false);

struct RewardStruct {
  int ID = 0, Num = 0, Day = 0;  // Day below 1: for ever
  bool operator==(const RewardStruct&) const = default;
};

// The other way of writing: each element has its own two sides, "3001,5,0;2001,1,7#2002,1,7".
class RewardData {
 public:
  explicit RewardData(std::string reward = {}) : mReward(std::move(reward)) {}
  // Reads the list for a man (1) or a woman (2) into mData; the last one is kept. A malformed text is a CellFault
  // and leaves what stands before the fault.
  void SetRewardList(int vSex);

  std::string mReward;
  int mSex = -1;
  std::vector<RewardStruct> mData;
};
