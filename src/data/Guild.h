// A guild and its members, as the server sends them.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "data/KeyedTable.h"

class Json;

struct GuildMember {
  int ID = 0;
  std::string Name;
  int Job = 0;  // the post; 1 leads the guild
  int Level = 0, Deed = 0, DeedWeek = 0;
  int Online = 0;
  int64_t LastLoginTime = 0;  // milliseconds
  int FS = 0;
  void RefreshData(const Json& data);
};

struct GuildApply {
  int ID = 0, GuildID = 0, CharacterID = 0;
  std::string Desc;
  int Read = 0;
  std::string OperateTime;
  FIELDS_CLOSED(ID, GuildID, CharacterID, Desc, Read, OperateTime)
};

struct GuildRecord {
  int ID = 0, GuildID = 0;
  std::string Desc;
  FIELDS_CLOSED(ID, GuildID, Desc)
};

class Guild {
 public:
  int ID = 0;  // below 1: no guild
  std::string Name, Desc;
  int LeaderId = 0;
  std::string Leader, Icon;
  int Grade = 0, GradeExp = 0, NowNumber = 0, MaxNumber = 0, Rank = 0;
  int AuditMethod = 0;  // 1: applicants join at once
  int Applytip = 0, DeedNum = 0;
  std::string Ctime;
  std::vector<GuildMember> GuildMemberList;
  std::vector<GuildApply> GuildApplyList;
  std::vector<GuildRecord> GuildRecordList;

  // Present keys overwrite, missing ones keep what is there. Members are merged by their id.
  void RefreshData(const Json& data);
};
