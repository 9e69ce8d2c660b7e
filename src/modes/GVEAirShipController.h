// Tells flying robots where to stand about whom they attack: the first one before him, the others beside, above and
// below it. Who has a place keeps it, wherever that fighter goes.
#pragma once

#include <map>

#include "engine/scene/component.h"

class GVEAirShipController : public Component {
 public:
  static inline Ref<GVEAirShipController> Instance;  // of the running fight; there is none without such a robot
  float xAngle = 10, yAngle = 10;                    // degrees from one place to the next
  FIELDS(xAngle, yAngle)
  Vec3 GetWillToPosition(int target, float attackRange, int monsterID, const SceneObject& vTargetTran);
  void RotateWeapon(int local, float rot_x, float rot_y, float rot_z);  // one of the ship's eight guns, from 1 on
  void OnCreated() override { Instance = this; }
  void OnStarted() override;

 private:
  Vec3 getPosOfNew(size_t newIndex, float attackRange, const SceneObject& vTargetTran) const;
  std::map<int, std::map<int, Vec3>> localOfDic;  // by fighter and monster
  std::vector<Ref<SceneObject>> weaponList;
};
