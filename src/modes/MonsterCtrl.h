// What a fight knows of a monster.
#pragma once

#include "engine/scene/component.h"

class PlayerInfo;

class MonsterCtrl : public Component {
 public:
  virtual bool IsDead() const { return false; }
  virtual void BeHitWithBasicInfo(const PlayerInfo& attacker) {}
  virtual void Hurt(float change) {}  // a hit is below 0
};
