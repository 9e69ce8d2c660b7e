// Tower push: the neutral cannon in the middle, which fighters of a side with a full core may board. The fight server
// decides who sits in it, and what it does.
#pragma once

#include "engine/scene/component.h"

class CenterTowerManager : public Component {
 public:
  static inline Ref<CenterTowerManager> Instance;  // in that style only
  float TriggerDistance = 6;                       // from where one can board it
  int sitUserLoc = 0;                              // the seat of who is in it; 0: nobody
  int turnToMonsterLoc = 0;                        // the tower or core that it aims at
  FIELDS()

  bool MayBoard(int seat) const;  // it is free, and the core of that side is full

  // Requests for a fighter, by its seat
  static void Board(int seat);
  static void Aim(int seat);  // at the first tower of the other side that stands, or at its core
  static void Fire(int seat);
};
