// A line of chat.
#pragma once

#include <string>

#include "engine/base/names.h"

ENUM(ChatType, None = 0, 弹出公告 = 1, 滚动公告 = 2, 竞技场 = 3, 世界频道 = 4, 房间 = 5, 队伍 = 6, 私聊 = 7,
     战斗语音 = 8, 匹配队伍 = 9, 战队 = 10, 交互动作 = 11)

struct ChatInfo {
  std::string sendName, targetName, content;
  int sendId = 0;
  int type = 0;  // ChatType
  int grid = 0;  // the room of an invitation,
  int rtp = 0;   // and its RoomMatchType
  bool isVoiceType = false;
  int voiceLength = 0;  // seconds
  std::string voiceUrl;
  double lastShowTime = -1e9;  // game time when it last flew over the screen
};
