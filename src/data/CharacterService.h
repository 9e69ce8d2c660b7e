// Look-ups in what the player owns.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/CharacterRecords.h"
#include "engine/base/names.h"

struct RoleItem;
struct RuneOpenInfo;
class Json;

ENUM(ChaProperty, 整点刷新 = 1, 周签到, 活跃度, 成就点数, 已经领取的VIP等级礼包, 已经领取的等级礼包, 月签到,
     已领取月签到礼包, 今日金币贡献次数, 今日钻石贡献次数, 已经领取的冲级等级礼包, 已经领取的冲级阶级礼包, 额外奖励次数,
     已经领取的额外奖励ID, 兑换次数, 日限购商品ID和今日已购买次数, 购商品ID和总已购买次数, 周活跃度, 周领取登录 = 20,
     战阶等阶奖励 = 25, 战阶赛季奖励 = 29, 活动通用数据 = 30)

// Null where there is none.
class CharacterService {
 public:
  static const RoleItem* GetCharacterItemByItemId(int itemId);
  static const CharacterRunePage* GetCharacterRunePage(int pgid);  // unlocked ones
  static std::vector<CharacterRunePage> ReadRunePages(const Json& pages);
  static const RuneOpenInfo* GetRuneOpenInfo(int type, int loc);
  // The server keeps them among its counters: "cp6" is "value|param|time". Empty when there is none.
  static CharacterProperty GetCharacterProperty(ChaProperty property);
  // Talents: "1,3;2,5" has their levels. Who is below the level that opens one hasn't got it.
  static std::optional<CharacterInnate> GetCharacterInnateByInnateID(int talent);
  static std::vector<CharacterInnate> ReadTalents(std::string_view text);
  static const InnateLevel* GetInnateLevel(int talent, int level);
  static float Percent(const InnateLevel& level);      // what it improves
  static std::string RandomChineseName(int type = 0);  // any of the list, empty without one
  static int GetMaxValue(int type);                    // the full bar of a fighter's attribute 1..8, else 0
};
