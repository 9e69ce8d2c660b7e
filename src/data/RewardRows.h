// What players collect in the lobby: levels, sign-in, bingo, lucky draw, achievements, tasks, the season's badge.
#pragma once

#include <string>
#include <vector>

#include "data/KeyedTable.h"
#include "data/Rewards.h"
#include "engine/base/names.h"

// Rows of different Types share one table whose key is ID, so a search by Grade has to compare
// Type as well.
struct LvExp {
  int ID = 0;
  int Type = 0;  // 2 achievement levels, 4 levels of the season's badge
  int Grade = 0, UpExp = 0, WinExp = 0, FailureExp = 0;
  std::string WinReward, LoseReward, Reward;
  int HidePoints = 0;
  FIELDS(ID, Type, Grade, UpExp, WinExp, FailureExp, WinReward, LoseReward, Reward, HidePoints)
};
// Being a class of its own and not an alias, it can be named by a forward declaration. The same
// goes for the other lists below.
class LvExpList : public KeyedTable<LvExp, &LvExp::ID> {};

// The three kinds lie in one table, so Tpye has to be checked before a row is used as one of them.
// Param1, Param2 and Itemdays stay plain text here, to be converted by whoever reads them.
struct GradeReward {
  int ID = 0;
  int Tpye = 0;  // 1 a level's gift, 2 a rank step's, 3 a season's chest
  std::string Name, Desc;
  int AskLevel = 0;
  std::string Param1, Param2, Itemdays;
  FIELDS_CLOSED(ID, Tpye, Name, Desc, AskLevel, Param1, Param2, Itemdays)
};
class GradeRewardList : public KeyedTable<GradeReward, &GradeReward::ID> {};

// Doesn't go straight into one keyed table as the other rows do: RewardTable files it under its
// Type first.
struct Reward {
  int ID = 0;
  int Type = 0;  // the activity
  std::string Rewardinfo, Condition, Name, Desc;
  FIELDS(ID, Type, Rewardinfo, Condition, Name, Desc)
};
// By type, then by ID.
class RewardTable {
 public:
  // The rows of one type. The same ID may stand under two types, because each type has its own
  // table.
  class Rows : public KeyedTable<Reward, &Reward::ID> {};
  // The first row of a type creates its table. `row.Type` is read before the row can be moved
  // from, since the object of a call is evaluated before its arguments.
  void Add(Reward row) { types[row.Type].Add(std::move(row)); }
  // Looks up with find, because operator[] would insert an empty table for an unknown type. The
  // pointer stays valid while other types are added, up to Clear or the end of this object.
  const Rows* Find(int type) const {  // null when there is none
    const auto found = types.find(type);
    return found == types.end() ? nullptr : &found->second;
  }
  // Counts types, not rows: three rows of type 5 and one of type 7 give 2.
  size_t size() const { return types.size(); }
  // Pointers that Find gave out dangle after this.
  void Clear() { types.clear(); }

 private:
  std::unordered_map<int, Rows> types;
};

// The key is ID alone; Month and Days are ordinary columns, so finding a day means searching the
// rows.
struct SignReward {
  int ID = 0, Month = 0, Days = 0, Type = 0;
  std::string Param1;
  int Param2 = 0, Itemdays = 0, Continuous = 0;
  FIELDS_CLOSED(ID, Month, Days, Type, Param1, Param2, Itemdays, Continuous)
};
class SignRewardList : public KeyedTable<SignReward, &SignReward::ID> {};

struct BingoReward {
  int ID = 0;
  std::string Position;
  int Odds = 0;
  std::string Reward;
  FIELDS(ID, Position, Odds, Reward)
};
class BingoRewardList : public KeyedTable<BingoReward, &BingoReward::ID> {};

// A prize of a lucky-draw pool.
struct Armament {
  // The prizes of all pools lie in one table under this key, so drawing up a pool means filtering
  // by Type.
  int ID = 0;
  int Type = 0;  // the pool
  int Item = 0, Num = 0;
  int day = 0;  // -1 for ever
  int Sxe = 0;
  float Odds = 0;
  FIELDS_CLOSED(ID, Type, Item, Num, day, Sxe, Odds)
};
class LuckyDrawList : public KeyedTable<Armament, &Armament::ID> {};

// How an achievement, a task or an activity is reached; the first field of a condition text.
ENUM(AchieveConditionType, 拥有道具数量 = 1, 满足固定等级, 赛季阶位目标, 分享完成, 活跃度达到目标完成, 登陆次数,
     连续登录, 固定时间段在线, 在线时长, 特定模式下参与战斗, 特定地图下参与战斗, 特定模式下获得MVP场次,
     特定地图下获得MVP场次, 特定模式下击败敌人, 特定地图下击败敌人, 特定模式下胜利, 特定地图下胜利, 特定武器下胜利,
     特定模式下超神次数, 特定地图下超神次数, 特定模式下连胜, 特定地图下连胜, 赛季排名, 拥有好友个数, 与好友组队参与战斗,
     与好友组队胜利战斗, 与好友游戏获得连胜, 与战队队友进行游戏, 激活永久武器个数, 激活永久时装个数, 激活永久套装个数,
     激活语音轮盘个数, 使用语音轮盘次数, 创建一个战队, 加入一个战队, 累计获得货币, 累计花费货币, 开启军备箱数量,
     bingo球抽奖累计, bingo球中奖累计, 在某频道下发言, 掉进水里死亡次数, 在马里塔中乘坐滑梯, 发起好友申请,
     特定模式单场击杀, 特定地图单场击杀, 单笔充值达到, 累计充值达到, 添加N名好友, 四排战斗获得N场胜利,
     活动时间内获得永久武器, 活动时间内获得永久时装, 活动时间内获得永久套装, 怪物击杀 = 56, 年夜饭活动, 首充团购,
     消费返利, 红包活动, 经验加倍, 个人红包活动, 通过商城购买道具, 装备道具, 通过军备抽取道具, 完成每日任务,
     通过小助手领取奖励, 通过小助手跳转界面, 任意模式下战斗失败的情况下获得本队击杀排名, 发送战队申请, 完成成就,
     领取成就奖励, 特定模式下单局战斗中在小镇北站被火车撞死, 在任意模式中获得击杀王, 在特定模式下的死亡次数为0,
     在任意模式下使用特定类型武器获得MVP, 在任意模式下使用特定类型武器击杀玩家, 赠送折扣活动, 同游活动, 神秘商店,
     活跃度累计, 连续充值天数, 限时抽奖, 翻开对数, 开启符文数量)

struct AchieveBase {
  int ID = 0;
  std::string Name, Desc;
  int Type = 0;
  std::string TypeName;
  int SubType = 0;
  std::string SubName;
  int Level = 0, Icon = 0, NeedGrade = 0;
  // One title for both sexes or "man#woman"; InitReward splits it into the two numbers below.
  std::string Title;
  int Achievement = 0;  // points
  std::string Condition, Reward;
  FIELDS(ID, Name, Desc, Type, TypeName, SubType, SubName, Level, Icon, NeedGrade, Title, Achievement, Condition,
         Reward)
  int Title_M = 0, Title_W = 0;
  // Derived from Reward by InitReward and empty until then, which is why they aren't among the
  // FIELDS.
  std::vector<RewardShowData> RewardList_M, RewardList_W;
  void InitReward();
  // The reference points into this row: it must not outlive the row, and another InitReward
  // changes what it shows.
  const std::vector<RewardShowData>& GetReward() const;
  int GetTitle() const;
};
class AchieveBaseList : public KeyedTable<AchieveBase, &AchieveBase::ID> {};

struct AchievementLevel {
  int ID = 0, aLv = 0, aExp = 0;
  float Speed1 = 0, Safetime = 0, energy = 0, Recover = 0, ink = 0;
  FIELDS_CLOSED(ID, aLv, aExp, Speed1, Safetime, energy, Recover, ink)
};
class AchieveLevelList : public KeyedTable<AchievementLevel, &AchievementLevel::ID> {};

struct LoginReward {
  int ID = 0, Type = 0;
  std::string Param1;
  int Param2 = 0, Itemdays = 0, iconPath = 0, PropagandaPath = 0;
  FIELDS_CLOSED(ID, Type, Param1, Param2, Itemdays, iconPath, PropagandaPath)
};
class WeekLoginRewardList : public KeyedTable<LoginReward, &LoginReward::ID> {};

// Tape and Type are two separate columns, a number and a text; neither can stand in for the other.
struct LiveReward {
  int ID = 0, Tape = 0, NeedLiveness = 0;
  std::string Type, Param1, Param2, Itemdays;
  FIELDS_CLOSED(ID, Tape, NeedLiveness, Type, Param1, Param2, Itemdays)
};
class LiveRewardList : public KeyedTable<LiveReward, &LiveReward::ID> {};

struct UpGradeReward {
  int ID = 0;
  std::string RewardName;
  int ConditionType = 0, Parameter1 = 0, Parameter2 = 0;
  std::string RewardItem, RewardItemCount, RewardItemTime;
  FIELDS_CLOSED(ID, RewardName, ConditionType, Parameter1, Parameter2, RewardItem, RewardItemCount, RewardItemTime)
};
class UpGradeRewardList : public KeyedTable<UpGradeReward, &UpGradeReward::ID> {};

// A daily task.
struct TaskBase {
  int ID = 0;
  std::string Desc;
  int Icon = 0, Grade = 0;
  std::string Param;
  int activity = 0;
  // `exp` and `end_level` run in parallel: the second value belongs to the second end. The ends
  // have to rise, since the first one that isn't below the level wins.
  std::string exp, reward, end_level;
  // By bands of levels: "50;100;200" up to the levels "10;20;9999".
  int ExperienceAt(int level) const;
  FIELDS(ID, Desc, Icon, Grade, Param, activity, exp, reward, end_level)
};
class TaskBaseList : public KeyedTable<TaskBase, &TaskBase::ID> {};

// A level of the season's badge.
struct TrinketLv {
  int id = 0, season = 0, grade = 0;
  // Raw texts with the two sides around "#"; InitData reads them into the lists below.
  std::string free_reward, vip_reward;
  FIELDS(id, season, grade, free_reward, vip_reward)
  std::vector<RewardShowData> FreeReward_M, FreeReward_W, VipReward_M, VipReward_W;
  // Has to run once the two texts are there. The texts are read independently, so one may be empty
  // while the other fills its lists.
  void InitData();
  // 1 is a man, any other value a woman. The caller passes the sex, whereas AchieveBase::GetReward
  // asks Role for it, and an empty woman's list isn't replaced by the man's.
  const std::vector<RewardShowData>& GetFreeReward(int vSex) const;
  const std::vector<RewardShowData>& GetVipReward(int vSex) const;
};
class TrinketLvList : public KeyedTable<TrinketLv, &TrinketLv::id> {};

struct TrinketTask {
  int id = 0;
  int type = 0;  // 1 weekly, 2 of the season
  int season = 0, week = 0;
  std::string param, dec, reward;
  FIELDS(id, type, season, week, param, dec, reward)
};
class TrinketTaskList : public KeyedTable<TrinketTask, &TrinketTask::id> {};
