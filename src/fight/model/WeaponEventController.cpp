/*
 * Keeps the rolling effect of a brush and tilts the brush to the ground. Init has to come first,
 * as it stores the fighter and the colour controller that the other methods use, and creates the
 * effect hidden. Whether that effect is active also decides if OnLateFrame turns the pole.
 */
#include "fight/model/WeaponEventController.h"

#include "core/SettingUtil.h"
#include "engine/physics/physics.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/harm/BrushController.h"
#include "fight/model/AppendObjectController.h"
#include "figures/WeaponColorController.h"
#include "ui/EffectRecoveryManager.h"

static const RegisterComponent<WeaponEventController> registered;

void WeaponEventController::Init(PlayerControllerManager& fighter) {
  pcm = fighter;
  weaponColorController = Object().GetAbove<WeaponColorController>();
  CreateBrushEffect();
}

void WeaponEventController::CreateBrushEffect() {
  Ref<SceneObject> head;
  Object().Walk([&](SceneObject& node) {
    if (node.Name() == "shuazi_effectPoint") head = node;
    return true;
  });
  brushEffect = EffectRecoveryManager::AddObjByEffectCache("paodong_gungtong", pcm->PlayerInfo->SelfTrueColor());
  if (!head || !brushEffect) return;
  brushEffect->SetParent(head, Keep::Local);
  brushEffect->SetLocalPosition(Vec3(0));
  brushEffect->SetLocalEuler(Vec3(0));
  brushEffect->SetLocalScale(1);
  if (const auto harm = brushEffect->Get<BrushController>()) harm->Init(*pcm);
  if (const auto sound = brushEffect->Get<RecoveryTime>()) sound->OnInitWithAudioSourceAndClip(pcm->AudioSource);
  // Hidden until ActiveBrushEffect shows it, which also starts the tilting.
  brushEffect->SetActive(false);
}

void WeaponEventController::ActiveBrushEffect() {
  if (brushEffect) brushEffect->SetActive(true);
}
void WeaponEventController::BrushWeaponDisShowEffect() {
  if (brushEffect) brushEffect->SetActive(false);
  // Takes back the tilt that BrushRotation left, since nothing turns the pole while the effect is
  // hidden.
  Object().SetLocalEuler(Vec3(0));
}

void WeaponEventController::BrushNotInk() {
  weaponColorController->WhiteColorBecauseOfNoInk();
  BrushWeaponDisShowEffect();
}
void WeaponEventController::BrushHaveInk() { weaponColorController->ResetColorBecauseOfHavInk(); }

void WeaponEventController::OnLateFrame() {
  if (brushEffect && brushEffect->Active()) BrushRotation();
}

// The pole leads from the hands to the ground ahead, so that the head lies there on every slope.
void WeaponEventController::BrushRotation() {
  constexpr float Ahead = 1, Above = 1, Radius = 0.15f;
  constexpr LayerMask Ground = SettingUtil::floorRayLayer | SettingUtil::taiziRayLayer | SettingUtil::moyuEnterRayLayer;
  const SceneObject& person = *pcm->appendObjectController->PersonObject;
  const Hit ground =
      Physics::Ray(person.Position() + person.ForwardAxis() * Ahead + Up * Above, -Up, 2 * Above, Ground);
  // The ray covers 1 above to 1 below the person's position; over a deeper drop the pole keeps its
  // last rotation.
  if (!ground) return;
  const Vec3 hands = Object().Position(), way = ground.point - hands;
  // The sine of the pole's pitch: with the ground 1 below the hands and a pole of 1.2, (-1 + 0.15)
  // / 1.2 is about -0.71. The clamp keeps the root below real and the pole from pointing straight
  // down.
  const float pole = glm::distance(hands, brushEffect->Position()),
              down = std::clamp((way.y + Radius) / pole, -0.9f, 0.5f);
  // The level part gets the length that makes the whole direction 1 long: for -0.71 about 0.71 as
  // well.
  const Vec3 flat = Normalise(Vec3(way.x, 0, way.z)) * std::sqrt(1 - down * down);
  Object().SetRotation(LookRotation(flat + Up * down));
}
