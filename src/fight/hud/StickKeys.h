// Beside a left stick: on a desktop W A S D or the arrows hold it, as a finger would, and nobody sees it. The stick
// itself is the part "joy/Left1" or "joy/Left2" of a template; FightLeftJoy::Choose shows the one that the player
// likes.
#pragma once

#include "engine/scene/component.h"

class StickKeys : public Component {
 public:
  void OnFrame() override;
  void OnDisabled() override;
  FIELDS()

 private:
  void Hold(Vec2 wanted);
  Vec2 direction{0}, place{0};  // of the finger, in pixels
};
