// The looks of a held roller: its head follows the ground, drips while it rolls, and is white when it has run dry.
#pragma once

#include "engine/scene/component.h"

class PlayerControllerManager;
class WeaponColorController;

class WeaponEventController : public Component {
 public:
  void Init(PlayerControllerManager& fighter);
  void BrushNotInk();
  void BrushHaveInk();
  void ActiveBrushEffect();
  void BrushWeaponDisShowEffect();
  void OnLateFrame() override;
  FIELDS()

 private:
  void CreateBrushEffect();
  void BrushRotation();
  Ref<PlayerControllerManager> pcm;
  Ref<WeaponColorController> weaponColorController;
  Ref<SceneObject> brushEffect;  // hurts as well
};
