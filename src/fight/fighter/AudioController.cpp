/*
 * Keeps one looping source on the fighter in step with how he moves. UpdateModel asks Fitting for
 * the sound that suits his form, ground and speed, and changes the clip only when that number
 * differs from `playing`. Init has to come first, as it makes the source.
 */
#include "fight/fighter/AudioController.h"

#include "data/GameCache.h"
#include "engine/audio/audio.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/model/AnimatorController.h"
#include "ui/AudioManager.h"

static const RegisterComponent<AudioController> registered;

void AudioController::Init(PlayerControllerManager& fighter) {
  constexpr float EarshotOfSteps = 25;
  pcm = fighter;
  const bool own = pcm->PlayerInfo->IsMain();
  pcm->AudioSource->range = own ? 0 : AudioManager::Earshot;
  pcm->AudioSource->varies = 0.06f;
  for (const int sound : {AudioName::人_跑步, AudioName::人_走水, AudioName::墨鱼移动})
    AudioManager::PreLoadAudioSource(sound);
  // A repeated Init keeps the source, with the range it got the first time.
  if (source) return;
  source = SceneObject::Make("Steps", Object())->Add<AudioSource>();
  source->loops = true;
  source->range = own ? 0 : EarshotOfSteps;
}

void AudioController::Silence() {
  playing = 0;
  if (source) source->Stop();
}

// While the own fighter is dead, the others go on as they were heard last.
void AudioController::UpdateModel() {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  if (!own || !own->PlayerInfo || own->PlayerInfo->Hp->IsDie()) return;
  const int sound = Fitting();
  if (sound == playing) return;
  const std::shared_ptr<Sound> clip = sound ? AudioManager::GetClipWithName(sound) : nullptr;
  // `playing` stays as it was, so the next call asks for the clip again.
  if (sound && !clip) return;  // is still read
  playing = sound;
  source->sound = clip;
  source->SetVolume(AudioManager::GetAudioVolume(sound, source));
  source->Play();
}

int AudioController::Fitting() const {
  using C = CollisionDirction;
  const PlayerInfo& info = *pcm->PlayerInfo;
  if (info.Hp->IsDie()) return 0;
  const C ground = info.PRayCollision.collisionDirction;
  // Dry means no contact or neutral ground; ink of either side is wet. A person walking on 下敌对
  // gets 人_走水, on 下中立 人_跑步, while the fish is silent on dry ground.
  const bool dry =
      ground == C::无 || ground == C::前中立 || ground == C::下中立 || ground == C::左中立 || ground == C::右中立;
  const bool walks = pcm->AnimatorController->Speed() != Vec2(0);
  if (info.Form() == SelfMode::墨鱼) return !dry && (walks || pcm->rpcPlayerManager->isMove) ? AudioName::墨鱼移动 : 0;
  return !walks ? 0 : dry ? AudioName::人_跑步 : AudioName::人_走水;
}
