// The roller: held, it rolls and paints where the fighter walks; let go before it is down, it flings its ink.
#pragma once

#include "fight/skills/FlingSkill.h"

class BrushSkill : public FlingSkill {
 public:
  using FlingSkill::FlingSkill;
  void Cut() override;
  void UserSkillStart() override;
  using FlingSkill::UserSkillStart;
  void UserSkillEnd() override;
  void DoAction(const std::shared_ptr<SkillMessage>& message) override;

 private:
  void Roll(const std::shared_ptr<SkillMessage>& message);
  void EndRoll(const std::shared_ptr<SkillMessage>& message);
  void FlingInk(const std::shared_ptr<SkillMessage>& message);
  void FollowInk(float hundredths);
};
