// The buffs of one fighter.
#pragma once

#include "engine/scene/component.h"

class PlayerControllerManager;

// The form that buffs keep the fighter in.
enum class LimitChangeMode : int32_t { None = 0, LimitChangePerson = 1, LimitChangeCuttleFish = 2 };

class PlayerBuffController : public Component {
 public:
  void OnInit(PlayerControllerManager& fighter, bool local);
  void AddBuff(int buffId, int indexInList = 0);
  void Clear(bool ownToo);
  void UseCount(int buffType);
  // Whether shields took the hit, however large.
  bool ProcessingBuffOfDefense(PlayerControllerManager& attacker, float damage);
  bool TakeReliveNow();  // uses one return on the spot, if there is one
  FIELDS()

  bool isStopMove = false, isDizzy = false, isConfusion = false;
  LimitChangeMode limitChangeMode = LimitChangeMode::None;
  bool limitLatentInk = false;  // can't hide in ink
};
