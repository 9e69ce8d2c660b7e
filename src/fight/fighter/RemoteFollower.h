// Moves a fighter that another client runs, as the frames of that client tell.
#pragma once

#include "engine/base/ref.h"

class PlayerControllerManager;

class RemoteFollower : public Tracked {
 public:
  explicit RemoteFollower(PlayerControllerManager&) {}
  void Update() {}
  int MoveAngle() const { return -90; }
};
