// Throws: the press begins, and the bomb leaves the hand a moment later, to where the thrower looks then.
#pragma once

#include "fight/skills/BaseSkill.h"

class BaseBombController;

class ThrowSkill : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;
  void PlayerDie(int attacker) override;
  void UserSkillStart() override;
  void UserSkillStart(Vec3 target) override;
  void DoAction(const std::shared_ptr<SkillMessage>& message) override;

  // 2 above the car of the transport battle, which takes along what lies on it, else 1.
  static float GrenadeIsOnTransport(Vec3 point);

 protected:
  bool Rested();  // a second since the last throw
  virtual void Throw(const std::shared_ptr<SkillMessage>& message);
  virtual void Number(SkillMessage& release) {}
  virtual void CreateController(const std::shared_ptr<SkillMessage>& release);
  Vec3 Hand() const;
  void HideWeapon();
  void ShowWeapon();  // in a moment

  Ref<BaseBombController> throwCollider;  // the last one
  double LastThrowTime = 0;

 private:
  void Release(const SkillMessage& start, std::optional<Vec3> target);
};
