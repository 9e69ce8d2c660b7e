/*
 * Every function here hands its own name to Pending, and GetAudio its callback too; none of them
 * touches a source or a sound itself.
 */
#include "core/AudioManager.h"

#include "engine/base/log.h"

void AudioManager::InitSet() { Pending("AudioManager::InitSet"); }
void AudioManager::PlayAudio(int, Ref<AudioSource>, std::function<void(float)>) { Pending("AudioManager::PlayAudio"); }
void AudioManager::PlayAudioLoop(int, Ref<AudioSource>) { Pending("AudioManager::PlayAudioLoop"); }
void AudioManager::ChangeMusic(int, bool) { Pending("AudioManager::ChangeMusic"); }
void AudioManager::GetAudio(int, std::function<void(std::shared_ptr<Sound>)> ready) {
  Pending("AudioManager::GetAudio", ready);
}
