// The mech that a fighter drives.
#pragma once

#include "fight/fighter/PlayerControllerManager.h"

class JiJiaControl : public Component {
 public:
  Ref<PlayerControllerManager> pcm;                       // who drives it
  Ref<SceneObject> mech_shootGunPos1, mech_shootGunPos2;  // muzzles: left, right
  Ref<SceneObject> Bone_xuanzhuang1, Bone_xuanzhuang2;    // what the barrels turn on
  FIELDS(mech_shootGunPos1, mech_shootGunPos2, Bone_xuanzhuang1, Bone_xuanzhuang2)
  virtual float GetAttackAngleY() const { return 100; }
};
