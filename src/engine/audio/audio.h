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
  float Seconds() const;
  const std::vector<int16_t>& Samples();  // left and right in turn
  std::string name;

 private:
  friend class AudioSource;
  Sound() = default;
  std::vector<int16_t> samples;
  size_t pairs = 0;             // of them
  std::vector<uint8_t> packed;  // where nobody listens, an OGG is decoded when somebody asks for its samples
};

// Sound that comes bit by bit. The device's thread asks for it.
class SoundStream {
 public:
  virtual ~SoundStream() = default;
  virtual void Take(std::span<float> samples) = 0;  // one channel
};

// Playing nothing is silence. What an inactive source is asked to play is dropped.
class AudioSource : public Component {
 public:
  static constexpr int Rate = 44100;  // samples a second
  std::shared_ptr<Sound> sound;
  float volume = 1;
  bool loops = false, playsAtOnce = false;  // playsAtOnce: whenever the source becomes active
  float range = 0;   // metres from the main camera at which nothing is left of it; 0: heard everywhere
  float varies = 0;  // by how much of their pitch its sounds may differ, so that shot after shot is no machine

  void Play();                                                    // from the beginning
  void PlayOnce(std::shared_ptr<Sound> sound, float volume = 1);  // beside what already plays, on top of the own volume
  void PlayStream(std::shared_ptr<SoundStream> stream);           // until it is stopped
  void Stop();
  void Pause(bool paused);
  bool Playing() const { return !voices.empty(); }
  void SetVolume(float volume);
  // What is heard next, left and right in turn. The device asks for it.
  static void Mix(std::span<float> samples);
  static void Skip(float seconds);  // of what would be heard

  static const std::vector<AudioSource*>& Active();

  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;
  static constexpr int LateOrder = 100;  // the camera has found its place
  FIELDS(sound, volume, loops, playsAtOnce, range)

 private:
  struct Voice;
  void Start(std::shared_ptr<Sound> sound, float volume, bool isOwn);
  void Apply(Voice& voice) const;

  static std::vector<std::shared_ptr<Voice>> heard;  // of all sources, and what fades out after its end
  std::vector<std::shared_ptr<Voice>> voices;
};
