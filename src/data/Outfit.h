// What a character wears, read from a text of item kinds and ids: "101,7;102,61;103,62".
#pragma once

#include <string>
#include <string_view>

#include "engine/base/fields.h"

// As roles, friends and team members hold it.
struct WornParts {
  int WeaponId = 0, TireId = 0, ClothId = 0, ShoesId = 0, PendantId = 0, TaozhuangId = 0, FootEffId = 0;
  // Parts that the text doesn't name stay. A suit replaces what it covers. Malformed pairs are skipped.
  void Wear(std::string_view equip);
};

// As seats of a room hold it, with battle-royale gear.
struct UserEquipeds {
  int WeaponID = 0, TireID = 0, ClothID = 0, ShoesID = 0, PendantID = 0, SuitID = 0, FootEffID = 0, HujiaID = 0;
  std::string Equipids;
  static UserEquipeds GetUserEquipeds(std::string_view text);
};

// Another player in short: "name;sex;colour;eye colour;level;step".
struct RoleBaseInfo {
  int roleId = 0;
  std::string name;
  int level = 0, sex = 0, color = 0, eyeColor = 0, step = 0;
  FIELDS(roleId, name, level, sex, color, eyeColor, step)
  void SetRoleBaseInfo(std::string_view info);
};
