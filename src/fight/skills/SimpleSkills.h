// Ways in which skills begin that nobody aims.
#pragma once

#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/RPCPlayerManager.h"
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

// The fighter stops where he is, in the air, too, and begins as soon as he is a person.
class StoppingSkill : public StandingSkill {
 public:
  using StandingSkill::StandingSkill;

 protected:
  bool MayBegin() const override { return pcm->rpcPlayerManager->SelfCurrentState() == CurrentState::Person; }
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
