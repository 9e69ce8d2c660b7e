// The screen of a custom room.
#pragma once

class RoomInfoUI {
 public:
  static bool IsOpen() { return false; }
  static void ShowMask();   // the fight is about to start
  static void SendForceStart();  // whoever is there begins
  static void LeaveRoom();  // closes the screen; the server knows already
};
