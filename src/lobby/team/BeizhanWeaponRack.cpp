/*
 * Puts each member's weapon on the rack of his seat and switches racks on and off by zero-based
 * index. Hold remembers the last weapon id for an index, so repeated news of the team doesn't
 * build the same model again; switching a rack off leaves both that memory and the model alone.
 */
#include "lobby/team/BeizhanWeaponRack.h"

#include "data/ArtResource.h"
#include "data/Item.h"
#include "ui/CharacterModel.h"

static const RegisterComponent<BeizhanWeaponRack> registered;

Ref<SceneObject> BeizhanWeaponRack::Rack(int idx) const {
  // -1 becomes 0 and gives the first rack.
  const auto place = static_cast<size_t>(std::max(0, idx));
  return place < WeaponRacks.size() ? WeaponRacks[place] : nullptr;
}

void BeizhanWeaponRack::ActiveWeapoonRack(int idx, bool act) {
  if (const Ref<SceneObject> rack = Rack(idx)) rack->SetActive(act);
}

void BeizhanWeaponRack::HideAllWeapoonRack(const std::vector<int>& hasLoc) {
  if (!Instance) return;
  for (int i = 0; i < std::ssize(Instance->WeaponRacks); ++i)
    if (!std::ranges::count(hasLoc, i)) Instance->ActiveWeapoonRack(i, false);
}

void BeizhanWeaponRack::Hold(int idx, int weapon) {
  constexpr Vec3 Place{0, 1.5f, 0.1f}, Sideways{0, 90, 0};
  constexpr float Size = 3;
  const Ref<SceneObject> rack = Rack(idx);
  // An index not seen before counts as weapon 0.
  if (!rack || std::exchange(shown[idx], weapon) == weapon) return;
  if (const Ref<SceneObject> old = rack->Find("Weapon")) old->DestroyNow();
  const Item* const item = Item::GetItemByID(weapon);
  if (!item) return;
  CharacterModel::MakePlain(Format("Model/Equips/{}.rs", ArtUrl(item->Model)), [=](Ref<SceneObject> model) {
    if (!model) return;
    // The next Hold finds the old model by this name.
    model->SetName("Weapon");
    model->SetParent(rack, Keep::Local);
    model->SetLocalPosition(Place);
    model->SetLocalEuler(Sideways);
    model->SetLocalScale(Size);
  });
}
