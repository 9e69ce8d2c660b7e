// Somebody else in the city, as a game server tells of him.
#pragma once

#include <map>
#include <string>

#include "engine/base/fields.h"

struct ZhuchengUserInfo {
  int cid = 0, gid = 0;  // the second is his role
  int sex = 1;
  std::string name;
  int tire = 1, cloth = 1, shoes = 1, pendant = 1;  // what he wears; the first is his hat
  int eyeColor = 0, characterColor = 0;
  int sitID = 0;  // his seat; 0: he stands
  std::string title;
  Vec3 pos{0};
  FIELDS(cid, gid, sex, name, tire, cloth, shoes, pendant, eyeColor, characterColor, sitID, title)

  static inline std::map<int, ZhuchengUserInfo> ZhuchengInfo;  // by role; GameCache's events tell what has changed
};
