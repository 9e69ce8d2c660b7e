/*
 * Plays a weapon's sound when it starts in the main city, provided it has one.
 */
#include "fight/model/WeaponColorController.h"

#include "core/MapAction.h"
#include "ui/AudioManager.h"

static const RegisterComponent<WeaponColorController> registered;

void WeaponColorController::OnStarted() {
  if (skillClipName && MapAction::gGammeScenesStat == GammeScenesStat::主城) AudioManager::PlayAudio(skillClipName);
}
