// A slide: who runs into its mouth is taken along, and can't do anything until its end.
#pragma once

#include "engine/scene/component.h"

class PlayerControllerManager;

class SlideController : public Component {
 public:
  std::vector<Vec3> SliderPath;  // from the mouth to the end, as seen from it
  float speed = 11;              // metres a second
  Ref<SceneObject> Piece;        // a metre of it, along z; it is built out of these
  FIELDS(SliderPath, speed, Piece)
  void OnStarted() override;
  void OnContactBegan(const Contact& contact) override;
  void OnContactStays(const Contact& contact) override { OnContactBegan(contact); }

 private:
  Routine WaitForCanDoAnything(Ref<PlayerControllerManager> fighter);
  Routine BeginSlide(Ref<PlayerControllerManager> fighter);
  std::vector<int> pcmIdList;  // whom it takes now, or let go a moment ago
};
