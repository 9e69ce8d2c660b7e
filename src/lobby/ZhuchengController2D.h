// The lobby's scene: the window over it, and what the player is told when he comes in. The window is today's, or the
// older one for who has chosen that.
#pragma once

#include "engine/scene/component.h"

class Camera;

class ZhuchengController2D : public Component {
 public:
  FIELDS()
  void OnStarted() override;

  // Its window is seen, or hidden by another one: nothing of the scene is drawn then.
  static void Uncover();
  static void Cover();

  static void AchieveChangeCallBack();  // tells what was reached, and not told yet

  static inline std::string Why;  // he is here without having wanted it: the first thing that he reads

 private:
  static Routine ReadAhead();
  // One thing after the other: each waits until the window before it is gone, and until nothing lies over the lobby.
  Routine ZhuchengOpenGuider();
  Routine Quiet();
  Routine Introduced();
  Running greetings;
  static inline Ref<Camera> MainCam;
};
