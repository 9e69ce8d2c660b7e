/*
 * Puts a dressed figure below a moving root and switches it between standing and walking. Wear
 * builds the figure once and afterwards only changes its equipment. SetWalk is the one switch for
 * walking: it keeps the hair, the animators' parameter and the footprint routine together. Until
 * the figure has been delivered, calls that need it do nothing.
 */
#include "lobby/walk/PlayerController.h"

#include "data/ArtResource.h"
#include "data/Item.h"
#include "engine/anim/animator.h"
#include "engine/nav/nav.h"
#include "figures/CharacterFigure.h"
#include "figures/HairController.h"
#include "lobby/walk/GesturePlayer.h"
#include "ui/EffectRecoveryManager.h"

static constexpr const char* MatchRoomWalk = "Walk";  // of his animators: 1 while he walks

void PlayerController::Wear(const CharacterLook& look) {
  // Made once and kept through later changes of clothes, so whoever holds the point can go on
  // using it.
  if (!NamePoint) {
    NamePoint = SceneObject::Make("Name", Object());
    NamePoint->SetLocalPosition({0, NameHeight(), 0});
  }
  const Item* const prints = Item::GetItemByID(look.worn.FootEffID);
  print = prints ? ArtUrl(prints->Model) : "";
  CharacterLook unarmed = look;  // arms that hold a weapon can't wave
  unarmed.worn.WeaponID = 0;
  if (PersonTf) return CharacterFigure::ChangeEquip(*PersonTf, unarmed);
  // The figure arrives through the callback, and PersonTf and `gestures` are null until then; the
  // checks in the other methods rest on this.
  CharacterModel::Make(*this, unarmed, [this](Ref<SceneObject> made) {
    if (!made) return;
    PersonTf = made;
    made->SetParent(Object(), Keep::Local);
    made->SetLocalScale(Size());
    gestures = made->Add<GesturePlayer>();
  });
}

void PlayerController::SetLayer(int layer) const {
  if (PersonTf) PersonTf->SetLayerBelow(layer);
}

void PlayerController::SetWalk(bool walks) {
  // Without a figure isWalk isn't changed, so a later call with the same value still starts the
  // walk once the figure is there.
  if (walks == isWalk || !PersonTf) return;
  isWalk = walks;
  if (const Ref<HairController> hair = PersonTf->GetBelow<HairController>()) {
    hair->SetWalk(walks);
    hair->SetMatchRoomWalk(walks ? 1 : 0);
  }
  walks ? BeginMoveAnimation() : StopMoveAnimation();
}

void PlayerController::BeginMoveAnimation() {
  // Walking and gestures exclude each other; stopping also removes the gesture's effects.
  if (gestures) gestures->Stop();
  Set(MatchRoomWalk, 1);
  steps = Run(LeavePrints());
}

void PlayerController::StopMoveAnimation() {
  Set(MatchRoomWalk, 0);
  steps.Stop();
}

// Both path helpers need PAgent, which MatchRoomOtherPlayerManager adds in OnCreated and the
// player's own avatar goes without.
bool PlayerController::IsArrive() const { return !PAgent->HasPath(); }
void PlayerController::StopMoveMent() { PAgent->ClearPath(); }

Routine PlayerController::LeavePrints() {
  constexpr double BetweenSteps = 0.22;
  constexpr float FromTheMiddle = 0.1f;
  // Prints alternate at 0.1 and -0.1 from the middle, the first after 0.22 seconds. Without a
  // print the routine ends at once, and also when the print is taken off during a walk.
  for (float side = FromTheMiddle; !print.empty(); side = -side) {
    co_await Seconds(BetweenSteps);
    if (const Ref<SceneObject> left = EffectRecoveryManager::GetEffectGameObject(print, Colour(1, 1, 1, 1)))
      EffectRecoveryManager::ShowAt(Object().ToWorld({side, 0.02f, 0}), left, Object().Rotation());
  }
}

void PlayerController::Move(const char* trigger) const {
  if (!PersonTf) return;
  for (const Ref<Animator>& animator : PersonTf->AllBelow<Animator>()) animator->Trigger(trigger);
}

void PlayerController::Set(const char* parameter, float value) const {
  if (!PersonTf) return;
  for (const Ref<Animator>& animator : PersonTf->AllBelow<Animator>()) animator->Set(parameter, value);
}
