// What shots, strokes and bombs can hurt.
#pragma once

#include "engine/physics/colliders.h"
#include "fight/fighter/FightEnums.h"

class PlayerControllerManager;
struct Buff;

struct BasicInfo {
  int attackerID = 0, killSkillID = 0;
};

class BaseOnHurtController : public Component {
 public:
  Race selfRace = Race::人;
  virtual void OnHurtOfCollider(float damage, const BasicInfo& by, Race attackRace, int attackerSeat) {}
};

// A part of a fighter's body.
class PlayerColliderController : public BaseOnHurtController {
 public:
  FIELDS()
  Ref<PlayerControllerManager> pcm;

  void OnInit(PlayerControllerManager& fighter);
  void OnHurtOfCollider(float damage, const BasicInfo& by, Race attackRace, int attackerSeat) override;
};

// A guard's shield: it breaks, and comes back when it has healed a little.
class ShieldColliderController : public BaseOnHurtController {
 public:
  void OnInit(PlayerControllerManager& fighter, const Buff& buff);
  void OnHurtOfCollider(float damage, const BasicInfo& by, Race attackRace, int attackerSeat) override;
  void OnFrame() override;
  FIELDS()
  bool IsShow = false;
  float CurValue = 0, maxValue = 0;

 private:
  Ref<PlayerControllerManager> pcm;
  float addValue = 0;  // per second
  double hurtTime = 0;
};
