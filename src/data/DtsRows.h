// Battle royale: the plan of the safe zone, its bombs and its airdrops.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "data/KeyedTable.h"
#include "engine/base/maths.h"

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
