// Ultimates with a device that goes on by itself: the fighter stands still, takes it in hand instead of the weapon,
// fires, and is free again.
#pragma once

#include "fight/skills/SimpleSkills.h"

class AnimatorController;
class BulletInfo;
class StrikeController;

class StrikeSkill : public StandingSkill {
 public:
  using StandingSkill::StandingSkill;
  void Cut() override;
  void PlayerDie(int attacker) override;
  void DoAction(const std::shared_ptr<SkillMessage>& message) override;

 protected:
  // To the other clients.
  virtual void Tell(const std::shared_ptr<SkillMessage>& start);
  virtual void Prepare(const BulletInfo& bullet) = 0;  // the device
  virtual void Swing(AnimatorController& body, std::function<void()> fired) const = 0;
  virtual void Fire() = 0;
  virtual bool OutlivesFighter() const { return false; }  // once it is fired

  // On the fighter, or where it is said when there is no parent.
  void TakeDevice(Ref<SceneObject> parent, Vec3 place, Vec3 turn);

  Ref<SceneObject> device;

 private:
  void PutAway();
};
