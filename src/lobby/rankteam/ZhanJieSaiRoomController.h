// The stage of rank battles: the player and his team in front, and somebody who dances far behind. It opens the choice
// between fighting alone and in a team, or the room of the team that he comes back with.
#pragma once

#include "engine/scene/component.h"
#include "lobby/MemberFigures.h"

class ZhanJieSaiRoomController : public Component {
 public:
  static inline Ref<ZhanJieSaiRoomController> Instance;
  std::vector<Ref<SceneObject>> PosList;  // the player's own place first
  Ref<SceneObject> presenter;             // where the dancer stands
  Ref<SceneObject> CCam;                  // the camera
  FIELDS(PosList, presenter, CCam)

  void OnCreated() override { Instance = this; }
  void OnStarted() override;
  void ShowTeam();    // everybody in it; the player alone without one
  void DJShow();      // the dancer begins
  void SetViewPos();  // he comes in from the side, and the camera to its place

 private:
  void ShowPresenter();
  MemberFigures figures;
  Ref<SceneObject> SelfPlayerObj;
};
