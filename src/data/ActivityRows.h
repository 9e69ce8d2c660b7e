// Events: when they run, what they ask and give. The server sends most of them.
#pragma once

#include <string>
#include <vector>

#include "data/KeyedTable.h"
#include "data/Rewards.h"
#include "engine/base/names.h"

class Json;

ENUM(ActivityTimeType, 大乱斗 = 1, 战阶赛, 开服冲级冲阶赛, 任务集勋章, 战斗集勋章, 组队集勋章, 勋章兑奖励, 中午登录礼包,
     午间登录礼包, 劳动节活动, 长线活动, CDK兑换, 海报广告, 奖池换分, 六一节活动, 嘉年华活动, 首充活动, 春节活动 = 21,
     情人节活动, 限时特购, 大逃杀, 预留_25, 预留_26, 预留_27, 预留_28, 预留_29, 预留_30, 预留_31, 预留_32, 预留_33,
     预留_34, 预留_35)
// The groups of conditions that have names.
ENUM(ActivityType, 任务集勋章 = 101, 战斗集勋章, 组队集勋章, 勋章兑奖励, 午间登录礼包, 晚间登录礼包, CDK兑换, 奖池换分,
     充值双倍返, 新年活动杀金猪 = 208, 新年活动年夜饭, 新年活动充值团购, 新年活动消费返利, 红包活动, 双倍活动,
     情人节赠送打折)

struct ActivityTime {
  int ID = 0;
  int Type = 0;  // ActivityTimeType
  int Num = 0;   // the edition
  int Independent = 0;
  std::string Name, StartTime, EndTime, Subactivity;
  FIELDS_CLOSED(ID, Type, Num, Independent, Name, StartTime, EndTime, Subactivity)
};
class ActivityTimeList : public KeyedTable<ActivityTime, &ActivityTime::ID> {};

struct ActivityCondition {
  int ID = 0;
  std::string UI, Name;
  int Type = 0, SubType = 0, Num = 0;
  std::string Param, Dec, LoopParam;
  int RewardType = 0;
  std::string Reward, RewardShow;
  FIELDS_CLOSED(ID, UI, Name, Type, SubType, Num, Param, Dec, LoopParam, RewardType, Reward, RewardShow)
  std::vector<RewardShowData> RewardShowDataList_M, RewardShowDataList_W;
  void InitData();
  const std::vector<RewardShowData>& GetRewardShowDataList() const;
};
class ActivityConditionList : public KeyedTable<ActivityCondition, &ActivityCondition::ID> {};

// A poster that the lobby shows after the login.
struct ActivityADData {
  int ID = 0;
  std::string ImageName, GoToType, StartTime, EndTime;
  std::string Words;  // on the picture
  FIELDS(ID, ImageName, GoToType, StartTime, EndTime, Words)
};

// A numbered setting of the server.
struct Config {
  int ID = 0;
  std::string context, dec;
  FIELDS(ID, context, dec)
};
class ConfigList : public KeyedTable<Config, &Config::ID> {};

// One camp of one edition of the weekend's battle.
struct WeekendBattle {
  int id = 0, active_number = 0;
  int camp_type = 0;                                               // 1 left, 2 right
  std::string start_time, combat_time, settlement_time, end_time;  // "6;20,30": Saturday 20:30
  int winning_foundation = 0;
  std::string winning_fights, mvp_up, item_id, number, probability, target_number, target_reward, ranking_interval,
      rankings_award, award_win, award_fail;
  int min_num = 0, max_point = 0;
  std::string camp_info, colour;
  FIELDS(id, active_number, camp_type, start_time, combat_time, settlement_time, end_time, winning_foundation,
         winning_fights, mvp_up, item_id, number, probability, target_number, target_reward, ranking_interval,
         rankings_award, award_win, award_fail, min_num, max_point, camp_info, colour)

  std::string camp_name, campicon, campbtnicon, titleicon;
  std::vector<IntervalRewardData> winPoint_M, winPoint_W, rankReward_M, rankReward_W;
  std::vector<RewardShowData> awardWin_M, awardWin_W, award_fail_M, award_fail_W;
  void Init();
  const std::vector<IntervalRewardData>& GetWinPointReward(int vSex) const;
  const std::vector<IntervalRewardData>& GetRankReward(int vSex) const;
  const std::vector<RewardShowData>& GetAwardWinReward(int vSex) const;
  const std::vector<RewardShowData>& GetAwardFailReward(int vSex) const;
};
class WeekendBattleList : public KeyedTable<WeekendBattle, &WeekendBattle::id> {};

// Takes over the event tables that a login reply or a push carries. A bad entry is left out and logged.
class DataChaneg {
 public:
  static void DoDataChaneg(const Json& data);

 private:
  static void InitActTime(const Json& data);
  static void InitBaseConfig(const Json& data);
  static void InitActCondition(const Json& data);
};
