// The running fight: its state and its fighters.
#pragma once

#include <cstdint>

enum class GameStatue : int32_t { 开始 = 0, 运行 = 1, 结束 = 2 };  // start, running, over

class ScenesManager {
 public:
  static void SetGameStaue(GameStatue state);  // nothing outside a fight
  static void ReSetRoomInfo();                 // seats and scores as a fight begins with them
  static void AddPlayerList();                 // makes the fighters, the own one first
};
