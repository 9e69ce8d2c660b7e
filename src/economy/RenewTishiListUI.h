// Offers to renew everything that ran out, at once.
#pragma once

#include <vector>

struct RoleItem;

class RenewTishiListUI {
 public:
  static void Show(const std::vector<RoleItem>& items);
};
