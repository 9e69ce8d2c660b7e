// On a desktop, keys hold fingers on the fight's screen (the left stick has its own, see StickKeys): space jumps, Shift
// changes the form, F or the left mouse button fires, Q or the right one throws, E uses the ultimate, M opens the map,
// 1 to 3 say the voice lines. The mouse turns the fighter; Alt sets it free. With the log on, developers have further
// ones.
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
  void HoldFire();
  void Talk();
  void Look();
  void Arrange();  // small buttons with the names of their keys instead of those for thumbs

  Ref<FightBaseUI> screen;
  bool fires = false, arranged = false;
};
