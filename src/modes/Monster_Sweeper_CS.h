// The dog that eats ink: it looks for painted spots around its place, walks there and licks them clean. A hit stuns it.
#pragma once

#include <deque>

#include "fight/monsters/MonsterCtrl.h"

class NavAgent;

class Monster_Sweeper_CS : public MonsterCtrl {
 public:
  Monster_Sweeper_CS() { monsterType = MonsterType::经常移动物体; }

  float selfWidth = 14, selfHeight = 14;  // of the ground that it keeps clean, in metres
  FIELDS_AFTER(MonsterCtrl, selfWidth, selfHeight)
  void OnStarted() override;
  void OnFrame() override;
  void FireTarget(Vec3) override;  // licks the ground below it clean

 protected:
  void Flinch() override;

 private:
  void GeneratePaintPoint(float width, float height);
  Ref<NavAgent> legs;
  Vec3 beginPosition{0}, beginForward{0}, beginRight{0};  // as it was put there
  std::deque<Vec3> vAlreadyQueue;                         // painted spots
  float stunned = 0;                                      // seconds
};
