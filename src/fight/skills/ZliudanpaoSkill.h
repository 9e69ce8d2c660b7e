// The grenade launcher: each press sends a shell that bounces and bursts.
#pragma once

#include "engine/scene/routine.h"
#include "fight/skills/BaseSkill.h"
#include "fight/skills/InkSpill.h"

class ZliudanpaoSkill : public BaseSkill {
 public:
  explicit ZliudanpaoSkill(const Skill& row);
  void Cut() override;
  void UserSkillStart() override;
  void UserSkillStart(Vec3) override;
  void UserSkill() override;
  void DoAction(const std::shared_ptr<SkillMessage>& message) override;

 private:
  void Fire();
  void EndCharge() const;
  void WaitToStopIK();
  InkSpill spill;
  double LastFireTime = -1e9;
  Running lowers;  // the weapon, a moment after the shot
};
