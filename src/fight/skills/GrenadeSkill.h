// The grenade of a fighter: so many at a time, each with a number.
#pragma once

#include "fight/skills/ThrowSkill.h"

class GrenadeSkill : public ThrowSkill {
 public:
  using ThrowSkill::ThrowSkill;

 protected:
  void Number(SkillMessage& release) override;
  void CreateController(const std::shared_ptr<SkillMessage>& release) override;

 private:
  std::vector<Ref<BaseBombController>> BaseBombDic;  // those that are out, oldest first
};
