// A map that a player made, as text: a line of records, the first of them about the map itself. It may come from
// strangers, so what is no map is none, and the rest stays within bounds.
#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/maths.h"

// One thing on the map.
// What can be set about such a thing, by its row in the table of attributes.
enum UGCAttribute : int {
  flyTargetID = 0,  // no row: the id of the thing that it belongs to
  autoEdge = 10001,
  autoInk,
  moveType,
  moveDirection,  // of fans
  moveDistance,
  moveBackTime,
  scaleTime,  // of sponges
  reverTime,
  hitCount,
  rotateDirection,  // of clocks
  rotateSpeed,
  dropType,  // of monsters
  refreshTime,
  attackType
};

struct UGCData {
  // Items that every map has; the others are rows of the table of elements.
  enum UGCItem : int { Ground = 10000, Header, Relive1, Relive2 };

  int dataID = 0;   // within its map
  int ugcItem = 0;  // a UGCItem or such a row
  Vec3 ugcPosition{0}, ugcEuler{0}, ugcScale{1};
  std::vector<int> attbuiteChange;  // what its builder set, as the item's attributes count them

  // What can be set about an item, in the order of its text. Of things with a partner the first one is that one's id.
  static std::span<const UGCAttribute> AttributesOf(int ugcItem);
  static bool IsKnown(int ugcItem);
  static bool IsMonster(int ugcItem);
  int Get(int attribute) const;
  void Set(int attribute, int value);
  void ChooseFirst();  // what the editor offers first, as for all that is put down
  int TargetID() const { return Get(flyTargetID); }
  bool operator==(const UGCData&) const = default;
};

struct UserMap {
  static constexpr size_t MostRecords = 2000;
  // Metres from the middle, and how often as large as usual: the floor to walk on is found when a fight begins.
  static constexpr float Farthest = 100, Largest = 10;

  int type = 17;  // its kind of fight: 17 turf, 18 and 19 levels for several and for one
  int num = 8;    // players
  std::string name;
  int music = 60057, environ = 1;
  std::vector<UGCData> things;

  static std::optional<UserMap> ParseUGCListFromString(
      std::string_view text);  // nothing when it is no map, or one without measure
  std::string UGCDataListToString() const;
  // Letters, digits and Chinese, at most twelve: it becomes a file's name.
  static bool IsName(std::string_view name);
  int NextId() const;
  bool IsEndless() const;  // a level without monsters: nobody could pass it
  bool operator==(const UserMap&) const = default;
};
