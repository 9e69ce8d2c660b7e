// The machine gun: a shot each time its pause is over, with drips of ink along the way.
#pragma once

#include "engine/scene/object.h"
#include "fight/skills/BaseSkill.h"

// The same for every client, by the shot's number: how far its spilt ink flies, 0 for a drip at the muzzle.
class InkSpill {
 public:
  static float getRandowValue(int messageIndex);
  void Begin() { fDis = 1; }
  void Leave(PlayerControllerManager& fighter, const SkillMessage& shot, float reach);

 private:
  float fDis = 1;  // of the next drip, ahead of the fighter
};

class MachineGunSkill : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;
  void SetAction(PlayerControllerManager& fighter) override;
  void PlayerDie(int attacker) override;
  void UserSkillStart() override { UserSkill(); }
  void UserSkill() override;
  void UserSkillStart(Vec3 target) override { Fire(target); }  // robots keep their own pauses
  void DoAction(const std::shared_ptr<SkillMessage>& message) override;

 private:
  void Fire(std::optional<Vec3> target);
  void BulletSkillFire(const std::shared_ptr<SkillMessage>& message);
  void SetFireTime();
  void StopFire();
  InkSpill spill;
  Ref<SceneObject> qiangkouEff;
};
