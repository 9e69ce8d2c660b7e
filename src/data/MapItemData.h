// Battle royale: an item point of a map, as rooms name it: "id,map,scheme,place,time,item#count:item".
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "data/CharacterRecords.h"

class MapItemData {
 public:
  int Id = 0, MapId = 0, SchemeId = 0;
  int mapPosId = 0;  // its place on the map
  int ShowTime = 0;
  Vec3 ItemPos{0};
  std::vector<CharacterItem> BoxCItemList;

  // Malformed texts are a CellFault, and change nothing.
  static MapItemData Parse(std::string_view text);
  const std::string& ItemIdListStr() const;
  void SetItemIdListStr(std::string text);

 private:
  std::string itemIdListStr;
};
