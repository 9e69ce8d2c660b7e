// Calls rockets down on the nearest opponent.
#pragma once

#include "fight/skills/StrikeSkill.h"

class HuoJianPaoSkill : public StrikeSkill {
 public:
  using StrikeSkill::StrikeSkill;
  static void HuoJiangPaorRandom(const Skill& row, const Vec3& target);  // one that nobody fired

 protected:
  void Tell(const std::shared_ptr<SkillMessage>& start) override;
  void Prepare(const BulletInfo& bullet) override;
  void Swing(AnimatorController& body, std::function<void()> fired) const override;
  void Fire() override;
  bool OutlivesFighter() const override { return true; }
};
