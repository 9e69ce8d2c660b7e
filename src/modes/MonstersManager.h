// The monsters of the running fight.
#pragma once

#include <vector>

#include "modes/MonsterCtrl.h"

class MonstersManager {
 public:
  static inline std::vector<Ref<MonsterCtrl>> MonsterList;  // in the order in which they came
  // Those that ultimates look for: alive, and none where towers are pushed.
  static std::vector<Ref<MonsterCtrl>> Targets();
};
