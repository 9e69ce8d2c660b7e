// The guns of mechs. They cost nothing, and the barrels look where their shots go until a burst is over.
#pragma once

#include "fight/skills/BaseSkill.h"

class JiJiaControl;
class XuliLineController;

class MechSkill : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;
  void SetAction(PlayerControllerManager& fighter) override;

 protected:
  bool MayFire() const;
  void Begin(SkillState state);  // a step towards what the player aims at
  void BulletSkillFire(const SkillMessage& step, bool left);
  virtual bool IsFiring() const;
  double boundAt = 0, lastShot = -1e9, lastBullet = -1e9;
  Scope aftermath;

 private:
  void Aim();
};

// Two barrels, as long as the button is held.
class MechDepredatorSkill : public MechSkill {
 public:
  using MechSkill::MechSkill;
  void SetAction(PlayerControllerManager& fighter) override;
  void UserSkillStart() override;
  void UserSkill() override;
  void UserSkillEnd() override;
  void DoAction(const std::shared_ptr<SkillMessage>& message) override;

 private:
  void SetFireTime();
  double pressed = 0;
};

// Each press is a salvo of shells.
class MechHeavyRaiderSkill : public MechSkill {
 public:
  using MechSkill::MechSkill;
  void UserSkillStart() override;
  void UserSkill() override;
  void DoAction(const std::shared_ptr<SkillMessage>& message) override;
};

// Held to charge, let go to fire.
class MechGuardianSkill : public MechSkill {
 public:
  using MechSkill::MechSkill;
  void UserSkillStart() override;
  void UserSkillEnd() override;
  void DoAction(const std::shared_ptr<SkillMessage>& message) override;
  void Cut() override;

 protected:
  bool IsFiring() const override { return charges || MechSkill::IsFiring(); }

 private:
  void ShowCharge(bool on);
  bool charges = false;
  Ref<SceneObject> glow;  // of the full charge
  Ref<XuliLineController> xuLiLine;
};
