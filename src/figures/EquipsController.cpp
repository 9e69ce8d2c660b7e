/*
 * GenerateWeapon replaces what the character holds: it gives the body the moves of the weapon's
 * kind, hangs a copy of the model in the hand, notes the muzzle and raises Taken. Sex, pcm and
 * body have their say in the moves, so they need to be set before it. The calls that show, hide,
 * colour or move the weapon do nothing while Weapon is empty.
 */
#include "figures/EquipsController.h"

#include "core/Debuger.h"
#include "data/ArtResource.h"
#include "data/Item.h"
#include "engine/anim/animator.h"
#include "engine/render/renderers.h"
#include "figures/ClothesController.h"
#include "figures/QXRunTimeAnimator.h"
#include "figures/WeaponColorController.h"
#include "ui/IconsBundleManager.h"

Ref<Animator> EquipsController::Body() const { return body ? body : Object().GetBelow<Animator>(); }

Ref<SceneObject> EquipsController::Node(std::string_view name) const {
  Ref<SceneObject> found;
  Object().Walk([&](SceneObject& node) {
    if (node.Name() == name) found = node;
    return !found;
  });
  return found;
}

Ref<SceneObject> EquipsController::WeaponPoint() const { return Node("JiqiangGuadian"); }

std::string EquipsController::OwnMoves() const {
  // Reads Weapon without a test, so it may be called only once there is one. For a fighter of sex
  // 1, a FightAnimatiorName of "X" gives "X_Boy"; outside a fight the shop's name is used as it
  // is.
  const Ref<WeaponColorController> own = Weapon->Get<WeaponColorController>();
  if (!own || !pcm) return own ? own->ShopAnimatiorName : "";
  return own->FightAnimatiorName.empty() ? "" : own->FightAnimatiorName + (Sex == 1 ? "_Boy" : "_Girl");
}

void EquipsController::GenerateWeapon(int id, int layer) {
  const Item* const item = Item::GetItemByID(id);
  // The last two digits are the kind: 10103 gives 3. No item gives 0, the moves of empty hands.
  const int kind = item ? item->Subtype2 % 100 : 0;
  // Weapon is tested too, so that an id whose model failed to load gets another try.
  if (id == EquipID && Weapon) return;
  EquipID = id;
  if (Weapon) Weapon->Destroy();
  Weapon = GunPoint = nullptr;

  // Stands before the return below, because empty hands need their moves as well.
  QXRunTimeAnimator::SetRuntimeAnimationControllerOfPerson(Body(), Sex, kind);
  const Ref<SceneObject> mount = WeaponPoint();
  if (!item || !mount) return;
  if (const auto model = EquipmentBundleManager::GetObjByBundle(Item_Tpye::武器, ArtUrl(item->Model))) {
    Weapon = SceneObject::Copy(*model);
    Weapon->SetParent(mount, Keep::Local);
    Weapon->SetLayerBelow(layer);
    Weapon->Walk([&](SceneObject& node) {
      if (node.Name() == "GunPos") GunPoint = node;
      return true;
    });
    QXRunTimeAnimator::SetRuntimeAnimationControllerOfWeapon(Weapon->GetBelow<Animator>(), kind, OwnMoves());
  } else {
    Debuger::LogError("载入武器失败:{},model={}", id, item->Model);
  }
  Taken(*item);
}

void EquipsController::ChangeColorOfWeapon(const Colour& ink) {
  if (Weapon) Weapon->GetOrAdd<WeaponColorController>()->ChangeColorOfAll(ink);
}

void EquipsController::StandReady() {
  QXRunTimeAnimator::SetBeizhanRuntimeAnimationController(Body(), Sex);
  if (const Ref<ClothesController> clothes = Get<ClothesController>()) clothes->SetMHAType(HairAnimationType::备战房间);
}

void EquipsController::PoseWithEmptyHands(const char* pose) {
  ShowWeaponObj(false);
  QXRunTimeAnimator::SetRuntimeAnimationControllerOfPerson(Body(), Sex, 0);
  // Triggered after the change of moves, since the pose has to start in the new ones.
  if (const Ref<Animator> body = Body()) body->Trigger(pose);
}

void EquipsController::Hold(Ref<SceneObject> thing) {
  if (!thing) return;
  const Ref<SceneObject> hand = WeaponPoint();
  // Hold takes the thing over either way: without a hand to carry it, it is destroyed.
  hand ? thing->SetParent(hand, Keep::Local) : thing->Destroy();
}

void EquipsController::ShowWeaponObj(bool shown) {
  if (Weapon) Weapon->SetActive(shown);
}

void EquipsController::ShowWeaponSkins(bool shown) {
  if (Weapon)
    for (const Ref<Visual>& part : Weapon->AllBelow<Visual>()) part->visible = shown;
}

void EquipsController::ShowSlideWeapon(bool slides) {
  // A figure without the wanted node keeps its weapon where it is.
  if (const Ref<SceneObject> place = slides ? Node("Sling") : WeaponPoint(); Weapon && place)
    Weapon->SetParent(place, Keep::Local);
}

void EquipsController::GatlingXuli(bool spinning) {
  if (const Ref<Animator> moves = Weapon ? Weapon->GetBelow<Animator>() : nullptr) moves->Set("xuli", spinning);
}

void EquipsController::Die(int) { ShowWeaponObj(false); }
void EquipsController::Relive() { ShowWeaponObj(true); }
