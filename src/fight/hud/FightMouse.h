// Whose the mouse is. From its start to its result the fight has it: it turns the fighter, and its buttons are keys. A
// window that waits for an answer has it meanwhile. Alt gives it to the player, until he presses Alt once more or
// clicks where nothing is. While another program has the focus, it is that one's.
#pragma once

#include "engine/scene/component.h"

class FightBaseUI;

class FightMouse : public Component {
 public:
  void OnStarted() override;
  void OnFrame() override;
  void OnDisabled() override;

 private:
  bool IsFights() const;
  void Turn(Vec2 steps);
  Ref<FightBaseUI> screen;
  bool isFree = false;  // the player took it
};
