// The bubble gun: one slow, large bubble at a time.
#pragma once

#include "engine/scene/routine.h"
#include "fight/skills/GunSkill.h"

class PaoPaoGunSkill : public GunSkill {
 public:
  using GunSkill::GunSkill;
  void Cut() override;

 protected:
  double Pause() const override { return Data.CDTime; }
  void Fire(std::optional<Vec3> target) override;

 private:
  Running isWaitToPerson;  // comes out of the ink first
};
