// The area that each map has for fights about areas. The text brings a line for each map:
// "map|shape|radius|(x,y,z)|width|depth|u;v,u;v". Without points, the controller looks for them on the ground.
#pragma once

#include <map>
#include <string_view>
#include <vector>

#include "engine/base/maths.h"

enum class GrabLandType : uint8_t { 圆形 = 0, 方形 = 1 };  // circle, rectangle

struct SceneInfo {
  int MapID = 0;
  GrabLandType grabLandType = GrabLandType::圆形;
  int Size = 0;              // radius of a circle, in metres
  int Width = 0, Heigh = 0;  // of a rectangle, along x and z
  Vec3 CenterPos{0};
  std::vector<Vec2> _listPos;  // in the floor's paint texture, 0..1

  bool Holds(Vec3 place) const;              // seen from above
  static const SceneInfo* Of(int map);       // null: that map has none
  static void Parse(std::string_view text);  // the first line of a map counts; malformed ones are a CellFault
};
