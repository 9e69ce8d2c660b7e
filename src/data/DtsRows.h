// Battle royale: what lies on the map; the plan of the safe zone, its bombs and its airdrops; the way out at the end.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "data/KeyedTable.h"
#include "engine/base/maths.h"
#include "engine/base/names.h"

struct DTSItemData {
  int itemId = 0, itemNum = 0;
  int itemValue = 0;  // hit points
  bool operator==(const DTSItemData&) const = default;
};

// What lies at one place of the map.
struct DTSMapItemData {
  int ID = 0;
  int Planid = 0;  // only the points of the fight's plan count
  int BoxType = 0;
  std::string Point, Info;
  int Oprid = 0;  // who dropped it
  FIELDS(ID, Planid, BoxType, Point, Info, Oprid)
  std::vector<DTSItemData> ItemIdList;
  Vec3 MapPosition{0};
  void Init();
};

// One phase of the safe zone; times in milliseconds of the server's clock.
struct DtsNarrowTime {
  int type = 0;  // 1 waiting, with the next circle shown; 2 shrinking
  int64_t startTime = 0, endTime = 0;
  Vec3 postion{0};
  int range = 0;
  bool operator==(const DtsNarrowTime&) const = default;
};

struct DtsNarrowTimeData {
  int ID = 0;
  std::string CenterPoint, RadiiRadii, CircleRadius, StartTime, BombingTime, BombingPoint, AirdropTime, Airdrop;
  FIELDS(ID, CenterPoint, RadiiRadii, CircleRadius, StartTime, BombingTime, BombingPoint, AirdropTime, Airdrop)
  std::vector<DtsNarrowTime> DtsNarrowList;
  std::vector<int64_t> DtsBombTimeList, AirdropTimeList;
  std::vector<Vec3> DtsBombPosList, AirdropPosList;
  // `start`: when the fight began on the server's clock, so that everybody has the same zone.
  void Init(int64_t start);
};

// A pattern of shells around a point.
struct DTSBombardment {
  int ID = 0, UseSkills = 0;
  float ForwardRoll = 0;  // seconds before the first shell
  int Number = 0;
  float BombingRadius = 0;
  std::string BomTimes, BombingPoint;
  FIELDS(ID, UseSkills, ForwardRoll, Number, BombingRadius, BomTimes, BombingPoint)
  std::vector<float> BomTimesList;
  std::vector<Vec2> BombingPointList;  // x and z
  void Init();
};
class DTSBombardmentTable : public KeyedTable<DTSBombardment, &DTSBombardment::ID> {};

ENUM(RangeType, 方形 = 0, 圆形 = 1)

// A place that teams fight for in the last circle. Each map has its own table of them.
struct MapEvacuatePositionItemData {
  int ID = 0;
  float position_x = 0, position_y = 0, position_z = 0;
  int 范围类型 = 0;  // a RangeType
  float 圆形半径 = 0, 方形长 = 0, 方形宽 = 0;
  FIELDS(ID, position_x, position_y, position_z, 范围类型, 圆形半径, 方形长, 方形宽)
  Vec3 GetPos() const { return {position_x, position_y, position_z}; }
};
