/*
 * Derives what the map tables hold only as text: rewards by sex, paint coordinates, and today's
 * name and pictures of a fight style. Init has to fill the reward lists before GetFreeReward can
 * return any. Today's values read GameCache::dayweapon at each call, so they follow when it
 * changes.
 */
#include "data/MapRows.h"

#include "data/FightRules.h"
#include "data/GameCache.h"
#include "data/Item.h"

void LevelMapData::Init() {
  if (reward.empty()) return;
  // The rewards are appended to both lists, so this may run only once for a row.
  SexRewards rewards = ReadRewards({"reward", reward}, {.moreForWoman = true});
  std::ranges::move(rewards.man, std::back_inserter(_m_reward_Man));
  std::ranges::move(rewards.woman, std::back_inserter(_m_reward_Women));
}

const std::vector<RewardShowData>& LevelMapData::GetFreeReward(int sex) const {
  // Any sex but 1 gets the women's list, unless that is empty.
  return sex != 1 && !_m_reward_Women.empty() ? _m_reward_Women : _m_reward_Man;
}

Vec3 MapPaintData::Point(std::string_view column, std::string_view text) {
  const Cells parts = Cell(column, text).Split(",");
  return {parts[0].Float(), parts[1].Float(), parts[2].Float()};
}

BattlePatternData BattlePatternData::Of(int style) {
  const BattlePatternData* const row = GameCache::BattlePatternDatas.Find(style);
  return row ? *row : BattlePatternData{.ID = style};
}

std::string BattlePatternData::TodaysName() const {
  const std::string name = Name.empty() ? FightRules::NameOf(static_cast<FightStyle>(ID)) : Name;
  if (ID != static_cast<int>(FightStyle::固定武器)) return name;
  const std::string_view weapon = EnumName(static_cast<TbItemSubType2>(GameCache::dayweapon));
  return name + "-" + (weapon.empty() ? std::to_string(GameCache::dayweapon) : std::string(weapon));
}

// "10101,gun_2;10102,sniper_2": a picture for each kind of weapon
std::string BattlePatternData::Todays(const std::string& pictures) const {
  if (ID != static_cast<int>(FightStyle::固定武器)) return pictures;
  for (const std::string_view pair : Split(pictures, Semicolons)) {
    const std::vector<std::string_view> parts = Split(pair, ",");
    // With 10102 as the day's weapon, the example above gives "sniper_2"; a weapon without a pair
    // gives an empty text.
    if (parts.size() > 1 && ToInt(parts[0]) == GameCache::dayweapon) return std::string(parts[1]);
  }
  return {};
}
