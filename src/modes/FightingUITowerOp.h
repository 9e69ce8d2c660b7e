// The player in the cannon of tower push: the button that seats him, the aim, the shot, and the way down.
#pragma once

#include "engine/scene/component.h"

class UIWrapper;

class FightingUITowerOp : public Component {
 public:
  Ref<UIWrapper> SitButton;
  FIELDS(SitButton)
  void OnStarted() override;
  void OnFrame() override;

 private:
  void ShowSitButton() const;
  static void OnClickSitButton();
  void CloseUIJoyOp();  // they steer the cannon from now on
  void OnClickAttackButton();
  void Steer(float steps);  // by mouse: to the next tower on that side
  void Resume();
  bool IsSit = false, hasFired = false;
  bool _m_isClickFight = false;  // the finger on the right side began on the fire button
  Vec2 _m_endMovePos{0};         // its last step
  float fightEffectTime = 0;     // seconds until the fire button reminds of itself
  float steps = 0;               // of the mouse, towards the next tower
  Scope seat;                    // what the sticks do meanwhile
};
