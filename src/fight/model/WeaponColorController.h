// What a weapon brings of its own: the parts in its fighter's colour, and the sound with which it is shown in the
// lobby.
#pragma once

#include "engine/base/maths.h"
#include "engine/scene/component.h"

class WeaponColorController : public Component {
 public:
  int skillClipName = 0;  // 0: none
  void ChangeColorOfAll(const Colour& willToColor);
  void WhiteColorBecauseOfNoInk();
  void ResetColorBecauseOfHavInk();
  void OnStarted() override;
  FIELDS(skillClipName)

 private:
  void Paint(const Colour& colour) const;
  Colour selfColor;
};
