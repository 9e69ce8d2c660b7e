#include "lobby/walk/PlayerController.h"

#include "engine/anim/animator.h"
#include "lobby/walk/GesturePlayer.h"

void PlayerController::Wear(const CharacterLook& look) {
  if (!NamePoint) {
    NamePoint = SceneObject::Make("Name", Object());
    NamePoint->SetLocalPosition({0, HeadHeight * Size(), 0});
  }
  CharacterLook unarmed = look;  // arms that hold a weapon can't wave
  unarmed.worn.WeaponID = 0;
  if (figure) return CharacterModel::Dress(*figure, unarmed);
  CharacterModel::Make(*this, unarmed, [this](Ref<SceneObject> made) {
    if (!made) return;
    figure = made;
    made->SetParent(Object(), Keep::Local);
    made->SetLocalScale(Size());
    gestures = made->Add<GesturePlayer>();
  });
}

void PlayerController::SetWalk(bool walks) {
  if (walks == isWalk || !figure) return;
  isWalk = walks;
  Set("Walk", walks ? 1.0f : 0.0f);
}

void PlayerController::Move(const char* trigger) const {
  if (!figure) return;
  for (const Ref<Animator>& animator : figure->AllBelow<Animator>()) animator->Trigger(trigger);
}

void PlayerController::Set(const char* parameter, float value) const {
  if (!figure) return;
  for (const Ref<Animator>& animator : figure->AllBelow<Animator>()) animator->Set(parameter, value);
}
