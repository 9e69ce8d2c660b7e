// Fight maps, the ladder of level tasks, paint and items that maps start with, user-made map items.
#pragma once

#include <string>
#include <vector>

#include "data/KeyedTable.h"
#include "data/Rewards.h"
#include "engine/base/maths.h"
#include "engine/base/names.h"

struct GameMap {
  int ID = 0, Time = 0;
  std::string Name;
  int MapSID = 0;  // its number within the fight style; 0: never picked at random
  int Type = 0;    // FightStyle
  int RandomType = 0, Level = 0;
  std::string Monsters;  // the variant of the scene's layout
  int Star = 0;
  int Revealmap = 0;  // art resource of its picture
  int ModelID = 0;    // art resource that names its scene
  FIELDS(ID, Time, Name, MapSID, Type, RandomType, Level, Monsters, Star, Revealmap, ModelID)
};
class GameMapList : public KeyedTable<GameMap, &GameMap::ID> {};

struct LevelMapData {
  int id = 0, level = 0;
  std::string open;
  int subtasks = 0;  // 0: stands for its level in the list
  std::string conditions, param, reward, tip, go;
  FIELDS(id, level, open, subtasks, conditions, param, reward, tip, go)
  std::vector<RewardShowData> _m_reward_Man, _m_reward_Women;
  static constexpr int LevelIDAdd = 10000000;  // data kinds above it stand for levels
  void Init();
  const std::vector<RewardShowData>& GetFreeReward(int sex) const;
};
class LevelMapDataTable : public GroupedTable<LevelMapData, &LevelMapData::level> {};

struct LevelMapTabData {
  int ID = 0;
  std::string TabName;
  int Type = 0, SubType = 0;  // SubType 0: the head of its tab
  std::string Dec, Tips;
  int Goto = 0;
  FIELDS(ID, TabName, Type, SubType, Dec, Tips, Goto)
};
class LevelMapTabDataTable : public GroupedTable<LevelMapTabData, &LevelMapTabData::Type> {};

// A strip of ink that lies there from the start.
struct MapPaintData {
  int ID = 0, MapID = 0;
  std::string StrPosStart, StrPosV, StrPosH, SelfColor;
  FIELDS(ID, MapID, StrPosStart, StrPosV, StrPosH, SelfColor)
  Vec3 PosStart() const { return Point("StrPosStart", StrPosStart); }
  Vec3 PosV() const { return Point("StrPosV", StrPosV); }
  Vec3 PosH() const { return Point("StrPosH", StrPosH); }
  bool IsSelfColor() const { return SelfColor == "1"; }

 private:
  static Vec3 Point(std::string_view column, std::string_view text);
};
class MapPaintDataList : public KeyedTable<MapPaintData, &MapPaintData::ID> {};

struct BattlePatternData {
  int ID = 0;
  std::string CombatMode, LoginPic, Icon, Name;
  FIELDS(ID, CombatMode, LoginPic, Icon, Name)

  // How a fight style is shown today: fixed weapons take name and pictures from the day's kind of weapon. One that has
  // no row has the name of FightRules.
  static BattlePatternData Of(int style);
  std::string TodaysName() const;  // "限定武器-机枪"
  std::string TodaysIcon() const { return Todays(Icon); }
  std::string TodaysPicture() const { return Todays(LoginPic); }

 private:
  std::string Todays(const std::string& pictures) const;
};
class BattlePatternList : public KeyedTable<BattlePatternData, &BattlePatternData::ID> {};

ENUM(UGCElementType, 地图信息 = 0, 元件 = 1, 物件 = 2, 机关 = 3, 不显示 = 4, 怪物 = 5)

struct UgcElement {
  int ID = 0;
  std::string Name, Dec;
  int Type = 0;   // UGCElementType
  int Model = 0;  // art resource that names the scene object
  int Long = 0, Wide = 0, high = 0, Monster = 0;
  float Orientation = 0;
  std::string Designontrol;  // ids of its attributes; "0" for none
  FIELDS_CLOSED(ID, Name, Dec, Type, Model, Long, Wide, high, Monster, Orientation, Designontrol)
};
class ugcelementList : public KeyedTable<UgcElement, &UgcElement::ID> {};

struct UgcAttbuite {
  int ID = 0;
  std::string Name, Desc;
  int Type = 0;  // 1 a choice of two, 2 a list, 3 a slider
  std::string ValueDesc, Value;
  FIELDS_CLOSED(ID, Name, Desc, Type, ValueDesc, Value)
};
class ugcattbuiteList : public KeyedTable<UgcAttbuite, &UgcAttbuite::ID> {};
