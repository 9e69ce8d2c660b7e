// The sixteen things that clothes and chips improve, and how they are written.
#pragma once

#include <string>
#include <vector>

#include "data/CombatRows.h"

struct AttributeKind {
  PropertyInfoEnum kind;
  float Attribute::* value;
  char sign;
  const char* unit;
  float fullBar = 0;  // none

  std::string Name() const { return std::string(EnumName(kind)); }
  // Its name among chips
  std::string OfChips() const { return kind == PropertyInfoEnum::耗墨效率 ? "耗墨" : Name(); }
  std::string Amount(float value) const;  // "+5%"

  static const std::vector<AttributeKind>& All();  // in the order of PropertyInfoEnum
  static const AttributeKind* Find(int kind);      // null when there is none
  // Those that a row lists; unknown ones are left out.
  static std::vector<const AttributeKind*> In(const Attribute& row);
};
