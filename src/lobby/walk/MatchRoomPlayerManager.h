// The player's own avatar in the team's lobby. A stick moves it, and the others hear where it is.
#pragma once

#include "lobby/walk/MatchRoomPlayer.h"

class StickWalker;

class MatchRoomPlayerManager : public MatchRoomPlayer {
 public:
  static inline Ref<MatchRoomPlayerManager> Instance;
  // The stick as it was moved; zero when it was let go.
  void Move(Vec2 stick);
  void RotateCamera(Vec2 stick);  // turns where the first one leads

  void OnCreated() override;
  void OnFrame() override;

 protected:
  void StopSomething() override;

 private:
  void SendPlayerPos();
  Ref<StickWalker> legs;
  double lastSendPosTime = 0;
  Vec3 lastSendPos{0};
};
