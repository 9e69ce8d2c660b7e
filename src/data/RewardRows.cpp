/*
 * Turns the reward and title texts of table rows into separate values for a man and a woman, and
 * hands out one side on request. The lists and titles are filled by InitReward and InitData, so
 * these have to run before the getters have anything to give.
 */
#include "data/RewardRows.h"

#include "data/Role.h"

void AchieveBase::InitReward() {
  SexRewards rewards = ReadRewards({"Reward", Reward});
  RewardList_M = std::move(rewards.man);
  RewardList_W = std::move(rewards.woman);
  if (Title.empty()) return;
  // "12#13" gives the man 12 and the woman 13; "12" gives 12 to both.
  const Cells titles = Cell("Title", Title).Split("#");
  Title_M = titles[0].Int();
  Title_W = titles[titles.size() > 1 ? 1 : 0].Int();
}

// A woman's empty list falls back to the man's, so a reward without "#" serves both.
const std::vector<RewardShowData>& AchieveBase::GetReward() const {
  return Role::Sex() == 1 || RewardList_W.empty() ? RewardList_M : RewardList_W;
}

int AchieveBase::GetTitle() const { return Role::Sex() == 1 ? Title_M : Title_W; }

void TrinketLv::InitData() {
  const auto read = [](std::string_view column, const std::string& text, auto& man, auto& woman) {
    // An empty column leaves both lists as they were.
    if (text.empty()) return;
    SexRewards rewards = ReadRewards({column, text}, {.moreForWoman = true});
    man = std::move(rewards.man);
    woman = std::move(rewards.woman);
  };
  read("free_reward", free_reward, FreeReward_M, FreeReward_W);
  read("vip_reward", vip_reward, VipReward_M, VipReward_W);
}

const std::vector<RewardShowData>& TrinketLv::GetFreeReward(int vSex) const {
  return vSex == 1 ? FreeReward_M : FreeReward_W;
}
const std::vector<RewardShowData>& TrinketLv::GetVipReward(int vSex) const {
  return vSex == 1 ? VipReward_M : VipReward_W;
}

// Level 15 with the ends "10;20;9999" stops at 20, index 1, so the values "50;100;200" pay 100. A
// level above every end takes the first band, and a band without a value pays 0.
int TaskBase::ExperienceAt(int level) const {
  const auto ends = Split(end_level, ";"), values = Split(exp, ";");
  const auto band = std::ranges::find_if(ends, [level](std::string_view end) { return ToInt(end) >= level; });
  const auto index = static_cast<size_t>(band == ends.end() ? 0 : band - ends.begin());
  return index < values.size() ? ToInt(values[index]) : 0;
}
