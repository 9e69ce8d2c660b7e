// An enemy with the body of a fighter: it wears what he could wear, and uses his weapon, his grenades and his moves. It
// has no seat, no name and no points, and nobody finds it among the fighters.
#pragma once

#include "fight/monsters/MonsterCtrl.h"

class BaseSkill;
class PlayerControllerManager;

class RobotEnemyCtrl : public MonsterCtrl {
 public:
  RobotEnemyCtrl() { monsterType = MonsterType::经常移动物体; }

  int sex = 1;                // as of players
  std::vector<int> equips{};  // items; its row names the weapon
  FIELDS_AFTER(MonsterCtrl, sex, equips)

  bool IsGuard() const override { return true; }
  bool ThinksHere() const { return Decides(); }
  void Use(bool grenade, std::optional<Vec3> target);  // at a place, or straight ahead; on each client
  void FireTarget(Vec3 way) override;
  void FireSpecialTarget(Vec3 way) override;
  void OnFrame() override;

 protected:
  const char* Moves() const override { return ""; }  // those of its weapon
  void Flinch() override {}
  void Die() override;
  void Walk(bool walks) const override;

 private:
  void InitMonsterInfo();
  void UseSkill(BaseSkill& skill, Vec3 way);
  Ref<PlayerControllerManager> pcm;
};
