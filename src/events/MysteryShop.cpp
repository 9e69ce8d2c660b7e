/*
 * Reads the shop's rules from the first condition row of the given type, and works out a voucher's
 * saving from them.
 */
#include "events/MysteryShop.h"

#include "data/ActivityRows.h"
#include "data/GameCache.h"
#include "engine/base/text.h"

// "80,type,?,voucher,what it leaves,hour,hour ..."
MysteryShop MysteryShop::Of(int conditionType) {
  constexpr size_t Voucher = 3, Rest = 4, Hours = 5;
  MysteryShop shop;
  const auto row = std::ranges::find(GameCache::actConditions, conditionType, &ActivityCondition::Type);
  if (row == GameCache::actConditions.end()) return shop;
  const auto fields = Split(row->Param, ",");
  // A row too short for voucher and rest leaves the defaults, with which Saves gives 0.
  if (fields.size() <= Rest) return shop;
  shop.voucher = ToInt(fields[Voucher]);
  shop.rest = ToFloat(fields[Rest]);
  for (size_t i = Hours; i < fields.size(); ++i) shop.hours.push_back(ToInt(fields[i]));
  return shop;
}

// With a rest of 0.75 a price of 100 saves 25.
int MysteryShop::Saves(int price) const { return Truncate(static_cast<float>(price) * (1 - rest)); }
