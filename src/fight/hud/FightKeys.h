// On a desktop, keys hold fingers on the fight's screen: W A S D the left stick, space jumps, Shift changes the form,
// F fires, Q throws, E uses the ultimate. The mouse turns the fighter.
#pragma once

#include <optional>

#include "engine/scene/component.h"

class FightBaseUI;

class FightKeys : public Component {
 public:
  void OnStarted() override;
  void OnFrame() override;

 private:
  // Where a player could touch it now, in pixels.
  std::optional<Vec2> PlaceOf(const SceneObject& node) const;
  void HoldButtons();
  void HoldStick();
  void HoldFire();

  Ref<FightBaseUI> screen;
  Vec2 direction{0}, stickPlace{0};
  bool fires = false;
};
