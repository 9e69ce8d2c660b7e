// What a draw brought, until its window has shown it. Whoever leaves early, or never hears the answer, sees it in the
// window that shows all else he gets.
#pragma once

#include <functional>
#include <vector>

#include "data/Role.h"

class Unseen {
 public:
  ~Unseen() { Forget(); }
  void Await();                                    // the draw is on its way to the servers
  void Forget();                                   // the window has shown everything
  void ShowRest(std::function<void()> then = {});  // it won't any more; `then`: once the player has seen it
  static void Come(const std::vector<RoleItem>& gains);

 private:
  static inline Unseen* awaiting = nullptr;
  std::vector<RoleItem> gains;
};
