// The rules of the mystery shop, as its panel and the servers ask them.
#pragma once

#include <vector>

struct MysteryShop {
  int voucher = 0;         // item
  float rest = 1;          // what it leaves of a price
  std::vector<int> hours;  // of the day, when new goods come

  static MysteryShop Of(int conditionType = 216);
  int Saves(int price) const;  // by a voucher
};
