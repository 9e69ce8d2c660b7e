// Which functions of the lobby are open, and from which level.
#pragma once

#include <string>

#include "data/KeyedTable.h"
#include "engine/base/names.h"

ENUM(FunctionType, 邮箱 = 1, 背包, 商城, 竞技场, 每日任务, 好友, 成就, 战阶, Bingo, 大乱斗, 军备, 战队, 语音轮盘,
     七天登录, 符文, 首冲活动, 阵营战活动, 徽章, 等级地图, 活动, 小助手我要钻石页签, 小助手我要金币页签,
     小助手我要装备页签, 充值界面, 聊天, 劳动节活动, 大逃杀, None = 1000, 赠送 = 1001, 活动61 = 1002)

// Functions that are shown to the player by a guide of their own.
ENUM(OpenFuncType, 商城 = 6, 战阶 = 13, 大乱斗 = 15, 符文 = 25, 符文竞技 = 26)

// A row of the table.
struct FunctionTypeData {
  int ID = 0, Type = 0;
  std::string Name;
  int IsOpen = 0;  // 1: exists in this version
  int OpenLevel = 0;
  std::string Icon;
  FIELDS(ID, Type, Name, IsOpen, OpenLevel, Icon)
};

struct FunctionOpenData {
  int FuncType = 0, OpenLevel = 0;
  bool IsInThisVersion = true;
  int mID = 0, Icon = 0;
  std::string Name;  // as players know it

  bool IsEnoughToOpen(int level) const { return IsInThisVersion && level >= OpenLevel; }
  // Whether the player's level opens it. Functions without a rule are always open, and so are all before the login.
  static bool IsEnoughToOpenFun(FunctionType type);
  static bool IsNew(FunctionType type);  // open, and not introduced yet
  // What the lobby has yet to introduce; None: nothing.
  static FunctionType Next();
};
class FunctionOpenDataList : public KeyedTable<FunctionOpenData, &FunctionOpenData::FuncType> {};
