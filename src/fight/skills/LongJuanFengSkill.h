// The tornado gun: sends one along the ground, straight ahead.
#pragma once

#include "fight/skills/GunSkill.h"

class LongJuanFengSkill : public GunSkill {
 public:
  using GunSkill::GunSkill;
  using GunSkill::UserSkillStart;
  void UserSkillStart(Vec3) override;

 protected:
  double Pause() const override { return Data.CDTime; }
  Vec3 Aim() const override;
  void Shot(const SkillMessage&) override {}  // no recoil
};
