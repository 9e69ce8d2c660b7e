// Tells everybody who beats one fighter after the other, and who ends that.
#pragma once

class RoomUserInfo;

class ContinuityKillInfoUI {
 public:
  static void Show(RoomUserInfo& killer, const RoomUserInfo& victim);
  static void Forget();  // streaks last until the player is back in the lobby
};
