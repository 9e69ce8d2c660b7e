// The fight's screen for who has keys and a mouse: small buttons with the names of their keys (see KeyCap.h) instead of
// those for thumbs, fire, and the voice lines by 1 to 3. The left stick has keys of its own (StickKeys), the mouse has
// FightMouse. With the log on, developers have further ones.
#pragma once

#include "engine/scene/component.h"

class FightBaseUI;

class FightKeys : public Component {
 public:
  // The small buttons stand in a row at the lower right; units from there.
  struct InRow {
    const char *button, *holder;  // what swells to draw attention is the holder, and goes back to its own size
    float right;
  };
  static constexpr InRow Row[] = {{"ChangeButton", "ChangeEmpty", -304},
                                  {"BombButton", "BombEmpty", -220},
                                  {"EngSkill", "", -136},
                                  {"JumpButton", "", -52}};
  static constexpr float RowHeight = 84, RowSize = 0.78f;

  void OnStarted() override;
  void OnFrame() override;

 private:
  void Arrange();
  void ShowHelp();
  bool MayFire() const;
  void HoldFire();
  void Talk();

  Ref<FightBaseUI> screen;
  bool fires = false, arranged = false, helped = false;
};
