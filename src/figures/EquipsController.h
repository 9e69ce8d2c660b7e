// Puts the weapon into a character's hands, and gives the body the moves that go with it.
#pragma once

#include "engine/base/event.h"
#include "engine/scene/component.h"

class Animator;
class PlayerControllerManager;
struct Item;

class EquipsController : public Component {
 public:
  Ref<SceneObject> Weapon;
  int EquipID = -1;  // the item that Weapon shows
  int Sex = 1;
  Ref<PlayerControllerManager> pcm;  // when the character is a fighter
  Ref<Animator> body;                // his: he has more than one
  Ref<SceneObject> GunPoint;         // the muzzle
  Event<const Item&> Taken;          // a weapon
  FIELDS()

  void Init(PlayerControllerManager& fighter);  // in PlayerControllerManager.cpp
  void GenerateWeapon(int id, int layer = 0);   // 0: none
  void ChangeColorOfWeapon(const Colour& ink);  // of its parts that show the team
  void StandReady();                            // with the moves of who waits for a fight, and has no weapon
  void PoseWithEmptyHands(const char* pose);    // "Win", "Dance" ...: arms that hold a weapon can't take part
  void Hold(Ref<SceneObject> thing);            // in place of a weapon
  void ShowWeaponObj(bool shown);
  void ShowWeaponSkins(bool shown);
  void ShowSlideWeapon(bool slides);  // on the back: who slides needs both arms for balance
  void GatlingXuli(bool spinning);    // its barrels
  void Die(int killer);
  void Relive();

 private:
  Ref<SceneObject> Node(std::string_view name) const;
  Ref<SceneObject> WeaponPoint() const;  // in the hand
  std::string OwnMoves() const;          // of this very weapon, here
  Ref<Animator> Body() const;
};
