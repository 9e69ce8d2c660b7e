// The creature at the end of a level: once its guards are gone, it shows the way to itself, and whoever reaches it has
// passed with all his friends.
// Hits only make it wriggle, unless one takes all it has.
#pragma once

#include "fight/monsters/MonsterCtrl.h"
#include "modes/MonsterDieSummonObject.h"

class GeniusEnemyCtrl : public MonsterCtrl {
 public:
  Ref<MonsterDieSummonObject> monsterDieSummon;  // what it waits for; none: nothing
  Ref<SceneObject> Cage;                         // round it until then
  FIELDS_AFTER(MonsterCtrl, monsterDieSummon, Cage)
  bool IsFree() const override;
  void OnFrame() override;
  // The arrow above the own fighter, which points there; nothing hides it.
  static void SetGuideTarget(Ref<SceneObject> target);
  void SetBlood();  // all of it again

 protected:
  void Flinch() override;
  void Die() override;

 private:
  Running heal;
};

// Points to where its target stood when it was set.
class EffectLookAtTarget : public Component {
 public:
  Vec2 TargetXZ{0};
  void SetTarget(const SceneObject& target) { TargetXZ = {target.Position().x, target.Position().z}; }
  FIELDS(TargetXZ)
  void OnLateFrame() override;
};
