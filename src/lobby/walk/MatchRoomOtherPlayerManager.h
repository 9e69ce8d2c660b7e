// The avatar of another member in the team's lobby. It walks to where his own client says that he is.
#pragma once

#include "lobby/walk/MatchRoomPlayer.h"

class MatchRoomOtherPlayerManager : public MatchRoomPlayer {
 public:
  static inline std::vector<Ref<MatchRoomOtherPlayerManager>> RoomOtherPlayers;  // in the order in which they came

  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;
  void OnDestroyed() override;

 protected:
  void StopSomething() override;

 private:
  void FindPathAndMove(Vec3 place);
};
