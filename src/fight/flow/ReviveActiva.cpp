/*
 * Lights a checkpoint when the own fighter comes near it, with a sound, or silently at the start
 * if it is already marked as lit.
 */
#include "fight/flow/ReviveActiva.h"

#include "data/GameCache.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "ui/AudioManager.h"

static const RegisterComponent<ReviveActiva> registered;

void ReviveActiva::OnStarted() {
  if (IsReviveActiva) Light();
}

void ReviveActiva::Light() {
  IsReviveActiva = true;
  Point = Object();
  if (Effect) Effect->SetActive(true);
}

void ReviveActiva::OnFrame() {
  constexpr float Reach = 4;
  constexpr int Sound = 60045;
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  // A lit one returns here, so going back to it leaves Point at the later one.
  if (IsReviveActiva || !own || glm::distance(own->Position(), Position()) >= Reach) return;
  Light();
  AudioManager::PlayAudio(Sound);
}
