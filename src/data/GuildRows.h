// Posts and levels of guilds.
#pragma once

#include <string>
#include <vector>

#include "data/KeyedTable.h"
#include "engine/base/names.h"

ENUM(JobAblilityType, 查看信息 = 1, 私聊, 设置职位, 踢出战队, 转让队长)

struct GuildJobAblility {
  int type = 0;   // JobAblilityType
  int param = 0;  // the post that can be given
  bool operator==(const GuildJobAblility&) const = default;
};

struct GuildJob {
  int ID = 0;
  std::string Name;
  int Job = 0;  // 1: the leader
  std::string Ability;
  FIELDS(ID, Name, Job, Ability)
  std::vector<GuildJobAblility> JobAblility;  // what the post may do to a member
  void Init();
};
class GuildJobList : public KeyedTable<GuildJob, &GuildJob::Job> {};

struct GuildLevel {
  int Level = 0, MaxNum = 0, LevelUpExp = 0;
  std::string Vicecaptain, Exp_add, Money_add;
  FIELDS(Level, MaxNum, LevelUpExp, Vicecaptain, Exp_add, Money_add)
  std::vector<float> Exp_addList, Money_addList;  // fractions
  void Init();
};
class GuildLevelList : public KeyedTable<GuildLevel, &GuildLevel::Level> {};
