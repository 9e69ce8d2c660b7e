// On a desktop, keys hold fingers on the fight's screen: W A S D the left stick, space jumps, Shift changes the form,
// F or the left mouse button fires, Q or the right one throws, E uses the ultimate, M opens the map. The mouse turns
// the fighter; Alt sets it free.
#pragma once

#include <optional>

#include "engine/scene/component.h"

class FightBaseUI;

class FightKeys : public Component {
 public:
  void OnStarted() override;
  void OnFrame() override;
  void OnDisabled() override;

 private:
  // Where a player could touch it now, in pixels.
  std::optional<Vec2> PlaceOf(const SceneObject& node) const;
  void HoldButtons();
  void HoldStick();
  void HoldFire();
  void Look();
  void Arrange();  // small buttons with the names of their keys instead of those for thumbs

  Ref<FightBaseUI> screen;
  Vec2 direction{0}, stickPlace{0};
  bool fires = false, arranged = false;
};
