// Two ways in which skills begin that nobody aims.
#pragma once

#include "fight/skills/BaseSkill.h"

// The fighter lands, stands still, and begins.
class StandingSkill : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;
  void UserSkill() override {
    if (IsCanDoSkill() && IsEnoughCostInk()) BeginOnGround();
  }
  void UserSkillStart() override { UserSkill(); }
  void UserSkillStart(Vec3) override { UserSkill(); }
};

// At once, in any form.
class InstantSkill : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;
  void UserSkill() override {
    if (IsCanDoSkill() && IsEnoughCostInk()) DoAction(Message(SkillState::开始));
  }
  void UserSkillStart() override { UserSkill(); }
  void UserSkillStart(Vec3) override { UserSkill(); }
};
