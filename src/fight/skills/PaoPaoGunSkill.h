// The bubble gun: one slow, large bubble at a time.
#pragma once

#include "engine/scene/routine.h"
#include "fight/skills/GunSkill.h"

class PaoPaoGunSkill : public GunSkill {
 public:
  using GunSkill::GunSkill;
  void PlayerDie(int attacker) override;

 protected:
  double Pause() const override { return Data.CDTime; }
  void Fire(std::optional<Vec3> target) override;
  std::shared_ptr<SkillMessage>& Sent() const override;

 private:
  Running isWaitToPerson;  // comes out of the ink first
};
