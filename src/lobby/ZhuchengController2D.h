// The lobby's scene: the player's own figure on its stand, the window over it, and what he is told when he comes in.
#pragma once

#include "engine/scene/component.h"

class ZhuchengController2D : public Component {
 public:
  static inline Ref<ZhuchengController2D> Instance;
  Ref<SceneObject> stand;
  FIELDS(stand)
  void OnCreated() override { Instance = this; }
  void OnStarted() override;

  static inline std::string Why;  // he is here without having wanted it: the first thing that he reads

 private:
  void Dress();
  static Routine ReadAhead();
  // One thing after the other: each waits until the window before it is gone, and until nothing lies over the lobby.
  Routine ZhuchengOpenGuider();
  Routine Quiet();
  Routine Introduced();
  Running greetings;
  Ref<SceneObject> figure;
};
