// The older way to a match: FightModeSelUI, FightTeamUI, FightMarryUI, and the room in which the match gathers. This is
// what its windows ask of the servers.
//
//   OprMarry::Send(OprMarry_Tpye::准备取消准备, {{"tp", 1}}, {*this, [this](const Reply& reply) { ... }});
#pragma once

#include "engine/base/json.h"
#include "engine/base/names.h"

class OnReply;

ENUM(OprMarry_Tpye, 开始匹配 = 8, 取消匹配 = 14, 创建队伍 = 21, 加入队伍, 离开队伍, 准备取消准备)

class OprMarry {
 public:
  static void Send(OprMarry_Tpye opr, Json params, OnReply callBack);
  static void LogState();  // of the room
};
