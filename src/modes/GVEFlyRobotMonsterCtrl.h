// A robot that flies to a place about whom it attacks, charges, and shoots or casts a spell. What it does shows on each
// client.
#pragma once

#include "fight/monsters/MonsterCtrl.h"

ENUM(GVEFlyRobotStatue, 静止 = 1, 飞行 = 2, 蓄力 = 3, 射击 = 4, 法术攻击准备 = 5, 法术攻击 = 6, 特殊攻击准备 = 7,
     特殊攻击 = 8, 死亡 = 9)

class GVEFlyRobotMonsterCtrl : public MonsterCtrl {
 public:
  GVEFlyRobotMonsterCtrl() { monsterType = MonsterType::经常移动物体; }

  Ref<SceneObject> Gun;  // the muzzle
  FIELDS_AFTER(MonsterCtrl, Gun)

  bool IsGuard() const override { return true; }
  bool Flies() const override { return true; }
  bool ThinksHere() const { return Decides(); }
  void ShootAt(Vec3 place, int seat, bool casts);  // at whom who sits there
  void SendGVEMonsterStatue(GVEFlyRobotStatue statue);
  void GVEMonsterChangeStatue(int statue) override;
  void FireTarget(Vec3 way) override;
  void FireMagicTarget(Vec3 way) override;  // looks like a shot
  void OnFrame() override;

 protected:
  const char* Moves() const override { return "GVERobot"; }
};
