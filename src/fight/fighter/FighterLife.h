// Whether a fighter fights, is down, dead or on his way back, and what happens from one to the next. The referee says
// when. Who wants to hear of it subscribes to `PlayerDie` and `PlayerRelive` of the fighter.
#pragma once

#include "engine/scene/routine.h"

class PlayerControllerManager;
class RobotBehaviorManager;

class FighterLife : public Tracked {
 public:
  enum class State : uint8_t {
    Fights,
    Down,  // battle royale: a mate can help him up
    Dead,
    Returns,  // below his pad
  };
  explicit FighterLife(PlayerControllerManager& fighter);
  State Now() const { return state; }
  bool IsOut() const { return state == State::Dead || state == State::Returns; }

  void GoDown();
  void GetUp(float hitPoints);
  void Fall(int killer, int weapon);  // on his way back, too, which ends there
  void Return();                      // who is dead
  void ReturnInTime();                // the same when his wait is over
  void StartOnPad();                  // who fell and returned while his client was away
  void Protect(float seconds);
  float UntilPad() const;  // seconds from his fall

 private:
  void Become(State next);
  void ShowFall(int killer);
  void GoToPad();
  Routine LeavePad();
  void Rise();
  void TakeControl();
  void ThinkAgain();
  Ref<RobotBehaviorManager> Brain() const;
  void LightPad(bool on);

  PlayerControllerManager& fighter;
  State state = State::Fights;
  bool isPadLit = false;
  Running wait, way, protection;
};
