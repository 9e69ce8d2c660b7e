// The running fight. It begins as soon as a loading screen covers the scene before it, and ends when the next one does,
// whichever way leads there. Who takes it as an owner ends with it.
#pragma once

#include <memory>

#include "engine/base/names.h"
#include "fight/flow/Referee.h"

ENUM(GameStaue, 开始, 运行, 结束)  // start, running, over

class Fight : public Tracked {
 public:
  static Ref<Fight> Now();  // empty outside of fights
  static void Begin();      // in the room as it is now; ends the one before
  static void End();        // and everything in it

  GameStaue state = GameStaue::开始;
  std::unique_ptr<Referee> referee;

  // Its clock, in seconds
  float ServerMSGClockTime = 0;  // while it ran
  float downTime() const;
  void SetLeft(float seconds) { FightTime = ServerMSGClockTime + seconds; }
  bool isGameTimeOver() const;
  static void EndIn(float seconds);  // for scripts, which have less time than players
  bool isInGuiderTime = false;       // a lesson is given, and the clock stands still

 private:
  explicit Fight(const RoomInfo& room);
  Routine Run();
  float FightTime;  // how long it takes
};
