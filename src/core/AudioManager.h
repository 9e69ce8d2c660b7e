// Music and sound effects by their number in the art table.
#pragma once

#include <functional>
#include <memory>

#include "engine/base/ref.h"

class AudioSource;
class Sound;

class AudioManager {
 public:
  static void InitSet();
  // On the root object's effect source when none is given.
  static void PlayAudio(int id, Ref<AudioSource> source = {}, std::function<void(float seconds)> started = {});
  static void PlayAudioLoop(int id, Ref<AudioSource> source);
  // Fades over; the music that plays already goes on.
  static void ChangeMusic(int id, bool loop = true);
  static void GetAudio(int id, std::function<void(std::shared_ptr<Sound>)> ready);
};
