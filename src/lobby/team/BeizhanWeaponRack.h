// The racks in the team's lobby: one for each seat, with the weapon of whoever has it.
#pragma once

#include <map>

#include "engine/scene/component.h"

class BeizhanWeaponRack : public Component {
 public:
  static inline Ref<BeizhanWeaponRack> Instance;
  std::vector<Ref<SceneObject>> WeaponRacks;  // seat 1 first
  FIELDS(WeaponRacks)

  void Hold(int idx, int weapon);
  void ActiveWeapoonRack(int idx, bool act);
  static void HideAllWeapoonRack(const std::vector<int>& hasLoc);  // but these
  void OnCreated() override { Instance = this; }

 private:
  Ref<SceneObject> Rack(int idx) const;  // null: there are fewer
  std::map<int, int> shown;
};
