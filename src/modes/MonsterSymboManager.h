// The signs above a monster: it wonders about a shot that flies by, and grenades and opponents alarm it.
#pragma once

#include "engine/scene/component.h"

class MonsterSymboManager : public Component {
 public:
  Ref<SceneObject> WenHao, GanTanHao;  // a question mark, an exclamation mark
  FIELDS(WenHao, GanTanHao)

  bool Show(bool alarmed);  // for a moment; false: it is there already
  // What the own player has thrown or shot, while it is so near to a place; null: nothing.
  static Ref<SceneObject> GrenadeNear(Vec3 place, float reach);
  static Ref<SceneObject> ShotNear(Vec3 place, float reach);
};
