// What a number of hits does something to, however strong they are: it fills with the ink of who hits it, and then a
// balloon bursts, a box breaks, a table sends people flying.
#pragma once

#include "fight/monsters/MonsterCtrl.h"

class Visual;

class QiqiuEnemyCtrl : public MonsterCtrl {
 public:
  int Blood = 3;     // hits until it is full
  Ref<Visual> Skin;  // that fills; none: nothing is seen
  FIELDS_AFTER(MonsterCtrl, Blood, Skin)

  void Reset();  // empty again
  float Left() const override { return static_cast<float>(left) / static_cast<float>(Blood); }

 protected:
  void InitMonster() override;
  void DeHit(float hitValue) override;
  virtual void Count() {}  // each hit
  virtual void Full() { Die(); }
  int left = 0;
};

// A box that breaks, and leaves what was in it: where somebody breaks it, and then for everybody.
class BoxEnemyCtrl : public QiqiuEnemyCtrl {
 public:
  BoxEnemyCtrl() { monsterType = MonsterType::偶尔移动物体; }

 protected:
  bool FallsBy(float) const override { return left <= 1; }
  void DeHit(float hitValue) override;
  void Count() override;
  void Full() override;
};
