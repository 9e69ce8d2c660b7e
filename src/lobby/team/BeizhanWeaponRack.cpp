#include "lobby/team/BeizhanWeaponRack.h"

#include "data/ArtResource.h"
#include "data/Item.h"
#include "ui/CharacterModel.h"

static const RegisterComponent<BeizhanWeaponRack> registered;

void BeizhanWeaponRack::Show(const std::map<int, int>& weapons) {
  constexpr Vec3 Place{0, 1.5f, 0.1f}, Sideways{0, 90, 0};
  constexpr float Size = 3;
  for (size_t i = 0; i < WeaponRacks.size(); ++i) {
    SceneObject& rack = *WeaponRacks[i];
    const auto weapon = weapons.find(static_cast<int>(i) + 1);
    rack.SetActive(weapon != weapons.end());
    if (weapon == weapons.end() || std::exchange(shown[weapon->first], weapon->second) == weapon->second) continue;
    if (const Ref<SceneObject> old = rack.Find("Weapon")) old->DestroyNow();
    const Item* const item = Item::GetItemByID(weapon->second);
    if (!item) continue;
    CharacterModel::MakePlain(Format("Model/Equips/{}.rs", ArtUrl(item->Model)), [&](Ref<SceneObject> model) {
      if (!model) return;
      model->SetName("Weapon");
      model->SetParent(rack, Keep::Local);
      model->SetLocalPosition(Place);
      model->SetLocalEuler(Sideways);
      model->SetLocalScale(Size);
    });
  }
}
