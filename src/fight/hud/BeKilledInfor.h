// Tells the player who killed him, and with what.
#pragma once

class BeKilledInfor {
 public:
  static void Show(int skillOrHazard, int attacker);
  static void Hide();
};
