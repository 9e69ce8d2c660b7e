// What lies around until somebody touches it, and what monsters drop: it spins, flies into who took it, and pays.
#pragma once

#include "core/Bezier.h"
#include "core/GameEnums.h"
#include "engine/scene/component.h"

class PlayerInfo;

enum class Treasure : uint8_t {
  金币 = 0,    // a coin
  心跳 = 1,    // one more life in a level
  龙卷风 = 2,  // the tornado as ultimate, with full energy
  钥匙 = 3,    // opens a lock
};

class PickUp : public Component {
 public:
  Treasure kind = Treasure::金币;
  float reach = 1.4f;  // metres from which it is taken
  FIELDS(kind, reach)

  // One that flies to its owner at once; to nobody when he is gone. `part` of monsters.xml.
  static void Drop(const std::string& part, Vec3 place, Ref<PlayerInfo> owner);
  void TakeBy(PlayerInfo& fighter);
  void OnFrame() override;

 private:
  void Fly();
  void Pay() const;
  Ref<PlayerInfo> taker;
  Bezier way;
  float flown = 0;  // seconds
};
