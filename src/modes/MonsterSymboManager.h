// The signs above a monster: it wonders about a shot that flies by and about who hides; grenades and opponents alarm
// it. Each client shows them for what its own player does, and for what the monster is up to.
#pragma once

#include "fight/monsters/MonsterCtrl.h"

class MonsterSymboManager : public Component {
 public:
  Ref<MonsterCtrl> Monster;            // none: the one that it belongs to
  Ref<SceneObject> WenHao, GanTanHao;  // a question mark, an exclamation mark
  FIELDS(Monster, WenHao, GanTanHao)
  void OnStarted() override;
  void OnFrame() override;
  // What the own player has thrown, while it is so near to a place; null: nothing.
  static Ref<SceneObject> GrenadeNear(Vec3 place, float reach);

 private:
  enum Symbo { None = 0, Fights = 1, Shot = 2, Waits = 3, Grenade = 4 };
  void Show(Symbo symbo);  // unless it was the last one
  Symbo LastSymbo = None;
  float time = 0;  // seconds since then, on patrol
};
