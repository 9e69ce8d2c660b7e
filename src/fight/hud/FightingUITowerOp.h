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
  bool MaySit() const;
  void OnClickSitButton() const;
  void TakeControls();
  void Resume();
  bool seated = false, hasFired = false;
  float ready = 0;  // seconds until he may fire
  Scope seat;       // what the sticks do meanwhile
};
