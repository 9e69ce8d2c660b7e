// What lies around until somebody touches it, and what monsters drop: it spins, flies into who took it, and pays.
#pragma once

#include "core/Bezier.h"
#include "core/GameEnums.h"
#include "engine/base/names.h"
#include "fight/monsters/MonsterCtrl.h"

// A coin, one more life in a level, the tornado as weapon for as long as the energy lasts, and what opens a lock.
ENUM(Treasure, 金币, 心跳, 龙卷风, 钥匙)

class GoldEnemyCtrl : public Loot {
 public:
  Treasure kind = Treasure::金币;
  float reach = 1.4142135f;  // metres from which it is taken
  FIELDS(kind, reach)

  void TakeBy(PlayerInfo& fighter) override;
  void OnFrame() override;

 private:
  void Fly();
  void OnDestroyEnd() const;
  Ref<PlayerInfo> taker;
  Ref<SceneObject> trailObj;
  Bezier way;
  float flown = 0;  // seconds
};
