// Sounds and the components that play them.
#pragma once

#include <memory>
#include <span>
#include <string>

#include "engine/scene/component.h"

class Sound {
 public:
  // OGG or WAV; null when the bytes are neither.
  static std::shared_ptr<Sound> Decode(std::span<const uint8_t> bytes);
  ~Sound();
  float Seconds() const { return seconds; }
  std::string name;

 private:
  friend class AudioSource;
  Sound() = default;
  struct Data;
  std::unique_ptr<Data> data;
  float seconds = 0;
};

class AudioSource : public Component {
 public:
  std::shared_ptr<Sound> sound;
  float volume = 1;
  bool loops = false, playsAtOnce = false;

  void Play();
  void PlayOnce(std::shared_ptr<Sound> sound, float volume = 1);  // beside what already plays
  void Stop();
  void Pause(bool paused);
  bool Playing() const;
  void SetVolume(float volume);

  void OnEnabled() override;
  void OnDisabled() override;
  ~AudioSource() override;
  FIELDS(sound, volume, loops, playsAtOnce)

 private:
  std::vector<int> channels;
};
