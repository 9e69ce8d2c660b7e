// The part of a monster that shots and bombs hit.
#pragma once

#include "fight/fighter/PlayerColliderController.h"

class MonsterCtrl;

class MonsterColliderController : public BaseOnHurtController {
 public:
  Ref<MonsterCtrl> Mc;  // above it, unless the template says otherwise
  FIELDS(Mc)
  void OnCreated() override;
  void OnHurtOfCollider(float damage, const BasicInfo& by, Race attackRace, int attackerSeat) override;
};
