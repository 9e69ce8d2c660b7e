// The running fight. It begins as soon as a loading screen covers the scene before it, and ends when the next one does,
// whichever way leads there. Who takes it as an owner ends with it.
#pragma once

#include <cstdint>

#include "engine/base/ref.h"

class RoomInfo;

enum class GameStatue : int32_t { 开始 = 0, 运行 = 1, 结束 = 2 };  // start, running, over

class Fight : public Tracked {
 public:
  static Ref<Fight> Now();  // empty outside of fights
  static void Begin();      // in the room as it is now; ends the one before
  static void End();        // and everything in it

  GameStatue state = GameStatue::开始;
  // Settled when it begins, whoever leaves later.
  const bool isAlone;    // one person with robots
  const bool hasServer;  // a fight server decides about hits, points and time

 private:
  explicit Fight(const RoomInfo& room);
};
