// Parcels and healing circles: thrown straight ahead, wherever the camera looks.
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/skills/GrenadeSkill.h"

class SupplyPackageSkill : public GrenadeSkill {
 public:
  using GrenadeSkill::GrenadeSkill;

 protected:
  Vec3 Aim() const override { return pcm->Position() + pcm->Object().ForwardAxis() * Data.AttackDistance; }
  void Number(SkillMessage&) override {}
};

static const BaseSkill::Is<SupplyPackageSkill> registered("SupplyPackageSkill");
