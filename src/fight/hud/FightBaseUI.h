// What the fight asks of its screen. The screens derive from this.
#pragma once

#include "ui/UILogic.h"

class FightBaseUI : public UILogic {
 public:
  static inline Ref<FightBaseUI> BInstance;  // of the running fight
  virtual void MoveToScreen() {}
  virtual void ReleaseSticks() {}
  virtual void ShowControls(bool) {}
  virtual bool IsGameTimeOver() const { return false; }
  virtual void ChangeSkillButtonImg(int weaponId) {}
  virtual void ChangeGrenadeButtonImg(int skillId) {}
  virtual void ResetAttackEvent() {}
  virtual void ResetToOActiveSkill() {}
  virtual void ToMoyuHurt() {}  // battle royale: knocked down
  virtual void FinishFight() {}
};
