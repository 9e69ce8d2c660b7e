// The racks in the team's lobby: one for each seat, shown while somebody has it.
#pragma once

#include "engine/scene/component.h"

class BeizhanWeaponRack : public Component {
 public:
  static inline Ref<BeizhanWeaponRack> Instance;
  std::vector<Ref<SceneObject>> WeaponRacks;  // seat 1 first
  FIELDS(WeaponRacks)

  void Show(const std::vector<int>& seats);
  void OnCreated() override { Instance = this; }
};
