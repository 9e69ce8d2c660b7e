// Puts the weapon into a character's hands, and gives the body the moves that go with it.
#pragma once

#include "engine/scene/component.h"

class Animator;
class PlayerControllerManager;

class EquipsController : public Component {
 public:
  Ref<SceneObject> Weapon;
  int EquipID = -1;  // the item that Weapon shows
  int Sex = 1;
  Ref<PlayerControllerManager> pcm;  // when the character is a fighter
  Ref<SceneObject> GunPoint;         // the muzzle
  FIELDS()

  void Init(PlayerControllerManager& fighter);
  // By place: fight, shop, lobby, profile, rooms before a fight.
  void GenerateWeapon(int id, int layer = 0) { Build(id, layer, true); }
  void ShopWeapon(int id, int layer = 0) { Build(id, layer, false); }
  void ZhuchengWeapon(int id, int layer = 0) { Build(id, layer, false); }
  void DazhaohuWeapon(int id, int layer, const std::function<void(int weaponKind)>& built);
  void BeizhanWeapon(int id) { Build(id, 0, false); }
  void DTSBeizhan() { Build(0, 0, false); }

  void SetIKEnable(bool enable);  // the hands hold it
  void ShowWeaponObj(bool shown);
  void ShowWeaponSkins(bool shown);
  void ShowSlideWeapon(bool) {}
  void GatlingXuli(bool spinning);  // its barrels
  void Die(int killer);
  void Relive() { ShowWeaponObj(true); }

 private:
  int Build(int id, int layer, bool aimed);  // the weapon's kind, 0 without one
};
