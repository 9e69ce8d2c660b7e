// What a weapon brings of its own: the parts in its fighter's colour, the sound with which it is shown in the lobby,
// and sets of moves.
#pragma once

#include "engine/base/maths.h"
#include "engine/scene/component.h"

class WeaponColorController : public Component {
 public:
  int skillClipName = 0;  // 0: none
  // Empty: as all of its family. In fights there is one for each sex, "NAME_Boy" and "NAME_Girl".
  std::string FightAnimatiorName, ShopAnimatiorName;
  void ChangeColorOfAll(const Colour& willToColor);
  void WhiteColorBecauseOfNoInk();
  void ResetColorBecauseOfHavInk();
  void OnStarted() override;
  FIELDS(skillClipName, FightAnimatiorName, ShopAnimatiorName)

 private:
  void Paint(const Colour& colour) const;
  Colour selfColor;
};
