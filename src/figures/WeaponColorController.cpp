/*
 * Paints a weapon's "Team" parts and, in the lobby, plays its sound once it starts. The fighter's
 * colour is kept in selfColor, from which the parts are painted again after they were white.
 */
#include "figures/WeaponColorController.h"

#include "core/MapAction.h"
#include "engine/render/renderers.h"
#include "ui/AudioManager.h"

static const RegisterComponent<WeaponColorController> registered;

void WeaponColorController::OnStarted() {
  if (skillClipName && MapAction::gGammeScenesStat == GammeScenesStat::主城) AudioManager::PlayAudio(skillClipName);
}

void WeaponColorController::Paint(const Colour& colour) const {
  for (const Ref<MeshVisual>& part : Object().AllBelow<MeshVisual>())
    if (part->Name() == "Team") part->OwnMaterial().Set("_Color", colour);
}

void WeaponColorController::ChangeColorOfAll(const Colour& willToColor) {
  selfColor = willToColor;
  Paint(selfColor);
}
// Goes round selfColor, so that ResetColorBecauseOfHavInk still finds the fighter's colour.
void WeaponColorController::WhiteColorBecauseOfNoInk() { Paint(Colour(1, 1, 1, 1)); }
void WeaponColorController::ResetColorBecauseOfHavInk() { Paint(selfColor); }
