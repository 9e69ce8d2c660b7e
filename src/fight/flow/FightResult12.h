// Who won, by how much, and what the player gets for it.
#pragma once

class FightResult12 {
 public:
  static void Show();
};
