// Sounds and the components that play them. Without a device everything goes on as if there was one.
#pragma once

#include <memory>
#include <span>
#include <string>

#include "engine/scene/component.h"

class Sound {
 public:
  // OGG or WAV, on any thread; null when the bytes are neither.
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

// Playing nothing is silence. What an inactive source is asked to play is dropped.
class AudioSource : public Component {
 public:
  std::shared_ptr<Sound> sound;
  float volume = 1;
  bool loops = false, playsAtOnce = false;  // playsAtOnce: whenever the source becomes active
  float range = 0;                          // metres from the main camera at which it fades out; 0: heard everywhere

  void Play();                                                    // from the beginning
  void PlayOnce(std::shared_ptr<Sound> sound, float volume = 1);  // beside what already plays, on top of the own volume
  void Stop();
  void Pause(bool paused);
  bool Playing() const { return !voices.empty(); }
  void SetVolume(float volume);

  static const std::vector<AudioSource*>& Active();

  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;
  static constexpr int LateOrder = 100;  // the camera has found its place
  FIELDS(sound, volume, loops, playsAtOnce, range)

 private:
  struct Voice {
    std::shared_ptr<Sound> sound;
    int channel;
    uint32_t ticket;  // of this use of the channel
    float volume, left;
    bool loops, isOwn;  // isOwn: begun by Play
  };
  void Start(std::shared_ptr<Sound> sound, float volume, bool isOwn);
  void Apply(const Voice& voice) const;

  std::vector<Voice> voices;
  bool paused = false;
};
