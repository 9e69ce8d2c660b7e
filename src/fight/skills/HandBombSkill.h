// Special bombs: the fighter stands still, takes the bomb in hand and throws it.
#pragma once

#include "fight/skills/ThrowSkill.h"

class HandBombSkill : public ThrowSkill {
 public:
  using ThrowSkill::ThrowSkill;
  void UserSkill() override;
  void UserSkillStart() override;  // of grenades
  void UserSkillStart(Vec3) override;
  void DoAction(const std::shared_ptr<SkillMessage>& message) override;

 protected:
  Vec3 Aim() const override;
  void TakeInHand();
  void Send(BaseBombController& bomb, const std::shared_ptr<SkillMessage>& message);  // out of the hand
  void WaitSkillOver(float seconds);
};
