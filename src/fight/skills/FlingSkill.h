// Brushes and pens: ink flies off them, at the crosshair.
#pragma once

#include "fight/skills/BaseSkill.h"

class FlingSkill : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;
  void UserSkillStart() override = 0;
  void UserSkillStart(Vec3) override;

 protected:
  bool Fling(const std::shared_ptr<SkillMessage>& message);  // false when there isn't enough ink
  void Straighten();                                         // the body, after a stroke
  bool Throws() const;                                       // both hands are at a grenade, which a stroke would lose
};
