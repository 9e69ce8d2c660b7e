// The player's own avatar in the team's lobby. A stick moves it, and the others hear where it is.
#pragma once

#include "lobby/walk/MatchRoomPlayer.h"

class CharacterBody;

class MatchRoomPlayerManager : public MatchRoomPlayer {
 public:
  static inline Ref<MatchRoomPlayerManager> Instance;
  // The stick as it was moved; zero when it was let go.
  void Move(Vec2 stick);

  void OnCreated() override;
  void OnFrame() override;

 private:
  void UpdateMove();
  void SendPlayerPos();
  Ref<CharacterBody> body;
  Vec2 moveVec{0};
  double lastSendPosTime = 0;
  Vec3 lastSendPos{0};
};
