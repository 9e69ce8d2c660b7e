// What the player gets for coming by: signing in, this month's page, the first seven days. Each has a window of its
// own, and one press in any of them takes all.
#pragma once

class SignIns {
 public:
  static bool Wait();  // for signing in, today
  static void TakeAll();
};
