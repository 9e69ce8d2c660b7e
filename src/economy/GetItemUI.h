// Shows what the player received.
#pragma once

#include <vector>

struct RoleItem;

class GetItemUI {
 public:
  static void Show(const std::vector<RoleItem>& gains);
};
