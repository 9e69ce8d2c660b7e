// A board to hide behind. One out of wood cracks, and bursts in the end; every hit clatters.
#pragma once

#include "fight/monsters/MonsterCtrl.h"

enum class ShieldType : int32_t { 无敌盾 = 0, 木盾 = 1 };  // for ever, out of wood

class ShieldsCtrl : public MonsterCtrl {
 public:
  float CurHP = 0;  // hit points; 0: those of its row
  int SType = static_cast<int>(ShieldType::木盾);
  Ref<SceneObject> liewenObj;  // its cracks, once it has some
  FIELDS_AFTER(MonsterCtrl, CurHP, SType, liewenObj)

  static void HitShield();

 protected:
  void InitMonster() override;
  void DeHit(float hitValue) override;
  void Die() override;
};
