// Brushes and pens: ink flies off them, at the crosshair.
#pragma once

#include "fight/skills/BaseSkill.h"

class FlingSkill : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;
  void UserSkillStart() override = 0;
  void UserSkillStart(Vec3) override { UserSkillStart(); }

 protected:
  // False when there isn't enough ink. `sent`: as of Report.
  bool Fling(const std::shared_ptr<SkillMessage>& message, std::shared_ptr<SkillMessage>& sent);
  void Straighten();  // the body, after a stroke
};
