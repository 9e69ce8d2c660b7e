// Live talk: what the microphone hears as small packets, and somebody's packets as sound. Nothing of it is kept.
#pragma once

#include <array>
#include <atomic>
#include <map>
#include <memory>
#include <mutex>

#include "engine/audio/audio.h"
#include "engine/net/bytes.h"

struct OpusDecoder;

struct Talk {
  static constexpr int Rate = 16000, PacketSamples = 960;  // 60 ms
  static constexpr size_t LongestPacket = 400;             // bytes
};

class Microphone {
 public:
  static bool Open();  // false without one, or when it may not be used
  static void Close();
  static bool IsOpen();
  // What was said since the last call. Silence makes no packets, and while others speak only a loud voice does: who
  // plays with loudspeakers would send them back their own.
  static std::vector<Bytes> Take(bool othersSpeak);
};

// Packets come late, in another order or never: a few are held back, and what is lost is guessed.
class TalkVoice : public SoundStream {
 public:
  TalkVoice();
  ~TalkVoice() override;
  void Add(int number, Bytes packet);  // numbers rise by one
  bool Speaks() const { return speaks; }
  void Take(std::span<float> samples) override;

 private:
  bool Next();

  OpusDecoder* decoder;
  std::mutex guard;
  std::map<int, Bytes> waiting;  // by number
  size_t held = 2;               // packets before he is heard
  int next = 0;                  // number
  std::atomic<bool> speaks = false;
  std::array<float, Talk::PacketSamples + 1> samples{};  // the last one of the packet before comes first
  double at = Talk::PacketSamples;
};
