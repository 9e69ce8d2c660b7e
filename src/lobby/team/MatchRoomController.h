// The scene of the team's lobby: sees to it that the player has a team, and opens the window for it.
#pragma once

#include "engine/scene/component.h"

class MatchRoomController : public Component {
 public:
  static inline Ref<MatchRoomController> Instance;
  void OnCreated() override { Instance = this; }
  void OnStarted() override;
  void OnDestroyed() override;
  FIELDS()

  static void CommonActivityChangeCallBack(int activity);  // who must choose his camp leaves

 private:
  Routine Enter();
};
