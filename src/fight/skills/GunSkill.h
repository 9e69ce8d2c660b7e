// Guns that are raised for their first shot and lowered a moment after the last one. A kind says how long it rests
// between two shots, where it aims, and what comes with a shot.
#pragma once

#include "fight/skills/BaseSkill.h"

class GunSkill : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;
  void SetAction(PlayerControllerManager& fighter) override;
  void Cut() override;
  void UserSkillStart() override;
  void UserSkill() override;
  void UserSkillStart(Vec3 target) override;  // robots keep their own pauses
  void DoAction(const std::shared_ptr<SkillMessage>& message) override;

 protected:
  virtual double Pause() const;
  virtual bool RestsFromPress() const { return false; }  // not from the shot, which waits for the gun to be up
  virtual void Fire(std::optional<Vec3> target);
  virtual Vec3 Aim() const;
  virtual void RaiseGun() {}
  virtual void Shot(const SkillMessage& message);  // one has left the muzzle

 private:
  void BulletSkillFire(const std::shared_ptr<SkillMessage>& message);
  void SetFireTime();
  void StopFire();
};

// Two pistols: nothing but shots.
class DoubleGunSkill : public GunSkill {
 public:
  using GunSkill::GunSkill;
};
