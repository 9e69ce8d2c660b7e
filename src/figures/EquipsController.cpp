#include "figures/EquipsController.h"

#include "data/ArtResource.h"
#include "data/Item.h"
#include "data/RoomInfo.h"
#include "data/Skill.h"
#include "engine/anim/animator.h"
#include "engine/render/renderers.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/flow/ScenesManager.h"
#include "fight/model/AnimationEventController.h"
#include "fight/model/AnimatorController.h"
#include "fight/model/AppendObjectController.h"
#include "fight/model/WeaponEventController.h"
#include "fight/skills/SkillServers.h"
#include "figures/QXRunTimeAnimator.h"

void EquipsController::Init(PlayerControllerManager& fighter) {
  pcm = fighter;
  if (fighter.PlayerInfo->ORoomUserInfo) Sex = fighter.PlayerInfo->ORoomUserInfo->sex;
}

Ref<Animator> EquipsController::Body() const {
  return pcm ? pcm->appendObjectController->personAnimator : Object().GetBelow<Animator>();
}

Ref<SceneObject> EquipsController::Node(std::string_view name) const {
  Ref<SceneObject> found;
  Object().Walk([&](SceneObject& node) {
    if (node.Name() == name) found = node;
    return !found;
  });
  return found;
}

Ref<SceneObject> EquipsController::WeaponPoint() const { return Node("JiqiangGuadian"); }

void EquipsController::GenerateWeapon(int id, int layer) {
  const Item* const item = Item::GetItemByID(id);
  const int family = item ? item->Subtype2 : 0, kind = family % 100;
  if (id == EquipID && Weapon) return;
  EquipID = id;
  if (Weapon) Weapon->Destroy();
  Weapon = GunPoint = nullptr;

  QXRunTimeAnimator::SetRuntimeAnimationControllerOfPerson(Body(), Sex, kind);
  const Ref<SceneObject> mount = WeaponPoint();
  if (!item || !mount) return;
  ScenesManager::GetNewGameObject(Format("Model/Equips/{}.rs", ArtUrl(item->Model)), [&](Ref<SceneObject> weapon) {
    Weapon = weapon;
    weapon->SetParent(mount, Keep::Local);
    weapon->SetLayerBelow(layer);
    weapon->Walk([&](SceneObject& node) {
      if (node.Name() == "GunPoint") GunPoint = node;
      if (pcm && node.Name() == "Team")
        if (const Ref<MeshVisual> part = node.Get<MeshVisual>())
          part->OwnMaterial().Set("_Color", pcm->PlayerInfo->SelfTrueColor());
      return true;
    });
    if (const auto brush = weapon->GetBelow<WeaponEventController>(); brush && pcm) brush->Init(*pcm);
    QXRunTimeAnimator::SetRuntimeAnimationControllerOfWeapon(weapon->GetBelow<Animator>(), kind);
  });
  if (!pcm) return;
  pcm->rpcPlayerManager->CWeaponType = family;
  const Skill* const attack = SkillServers::GetSkillByID(item->SkillID1);
  const auto hands = Object().GetBelow<AnimationEventController>();
  if (attack && hands) hands->InitRecoilForce(*attack);
}

void EquipsController::PoseWithEmptyHands(const char* pose) {
  ShowWeaponObj(false);
  QXRunTimeAnimator::SetRuntimeAnimationControllerOfPerson(Body(), Sex, 0);
  if (const Ref<Animator> body = Body()) body->Trigger(pose);
}

void EquipsController::Hold(Ref<SceneObject> thing) {
  if (!thing) return;
  const Ref<SceneObject> hand = WeaponPoint();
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
  if (const Ref<SceneObject> place = slides ? Node("Sling") : WeaponPoint(); Weapon && place)
    Weapon->SetParent(place, Keep::Local);
}

void EquipsController::GatlingXuli(bool spinning) {
  if (const Ref<Animator> moves = Weapon ? Weapon->GetBelow<Animator>() : nullptr) moves->Set("xuli", spinning);
}

void EquipsController::Die(int) { ShowWeaponObj(false); }
