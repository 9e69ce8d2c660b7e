// The machine gun: a shot each time its pause is over, with drips of ink along the way.
#pragma once

#include "fight/skills/GunSkill.h"
#include "fight/skills/InkSpill.h"

class MachineGunSkill : public GunSkill {
 public:
  using GunSkill::GunSkill;

 protected:
  bool RestsFromPress() const override { return true; }
  void RaiseGun() override;
  void Shot(const SkillMessage& message) override;

 private:
  InkSpill spill{true};
};
