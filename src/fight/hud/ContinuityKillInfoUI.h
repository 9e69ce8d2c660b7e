// Tells everybody who beats one fighter after the other, and who ends that.
#pragma once

#include <string>

class ContinuityKillInfoUI {
 public:
  static void Show(int attackId, const std::string& attackName, int beKillId, const std::string& beKillName);
  // His row, after a while, unless he scored again meanwhile or fell; and the end of one
  static void WaitForShowKill(int attackId, const std::string& attackName, int killNumber, float waitTime);
  static void WaitForShowBeKill(int beKillId, const std::string& beKillName, int beKillPlayerKillNumber,
                                float waitTime);
  static void Forget();  // streaks last until the player is back in the lobby
};
