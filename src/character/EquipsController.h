// Puts the weapon into a character's hands.
#pragma once

#include "engine/scene/component.h"

class PlayerControllerManager;

class EquipsController : public Component {
 public:
  Ref<SceneObject> Weapon;
  int EquipID = 0;                   // the item that Weapon shows
  Ref<PlayerControllerManager> pcm;  // when the character is a fighter

  // By place: shop, lobby, profile, fight, rooms before a fight.
  virtual void ShopWeapon(int id, int layer = 0);
  virtual void ZhuchengWeapon(int id, int layer = 0);
  virtual void DazhaohuWeapon(int id, int layer, std::function<void(int weaponKind)> built);
  virtual void GenerateWeapon(int id, int layer = 0);
  virtual void BeizhanWeapon(int id);
  virtual void DTSBeizhan();
  virtual void SetIKEnable(bool enable);  // the hands hold it
};
