// The buffs of one fighter.
#pragma once

#include "engine/scene/component.h"

class PlayerControllerManager;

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
  bool limitLatentInk = false;  // can't hide in ink
};
