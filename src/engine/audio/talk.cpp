/*
 * Turns microphone sound into Opus packets and received packets back into sound. Microphone::Take
 * empties SDL's queue packet by packet, drops what the loudness gate holds back and encodes the
 * rest. On the other side Add files packets by number, and TalkVoice::Take pulls them through
 * Next, which decodes one at a time, and stretches them to the output rate. Both work under one
 * lock, since they may be called on different threads.
 */
#include "engine/audio/talk.h"

#include <SDL.h>
#include <opus/opus.h>

#include "engine/base/log.h"
#include "engine/scene/engine.h"

namespace {

SDL_AudioDeviceID device = 0;
OpusEncoder* encoder = nullptr;
int open = 0;  // packets that the gate lets through

bool IsLoud(std::span<const int16_t> samples, bool othersSpeak) {
  constexpr double Quiet = 0.01, QuietBesideOthers = 0.05;
  double sum = 0;
  for (const int16_t sample : samples) sum += std::pow(sample / 32768.0, 2);
  return std::sqrt(sum / static_cast<double>(samples.size())) > (othersSpeak ? QuietBesideOthers : Quiet);
}

}  // namespace

static const InPhase stop(Phase::Stop, Microphone::Close);

bool Microphone::Open() {
  Close();
  if (SDL_InitSubSystem(SDL_INIT_AUDIO)) return false;
  const SDL_AudioSpec wanted{.freq = Talk::Rate, .format = AUDIO_S16SYS, .channels = 1, .samples = 512};
  SDL_AudioSpec got;
  device = SDL_OpenAudioDevice(nullptr, 1, &wanted, &got, 0);
  if (!device) {
    LogInfo("no microphone: {}", std::string_view(SDL_GetError()));
    return false;
  }
  int fault = OPUS_OK;
  encoder = opus_encoder_create(Talk::Rate, 1, OPUS_APPLICATION_VOIP, &fault);
  open = 0;
  SDL_PauseAudioDevice(device, 0);
  return true;
}

void Microphone::Close() {
  if (device) SDL_CloseAudioDevice(std::exchange(device, 0));
  if (encoder) opus_encoder_destroy(std::exchange(encoder, nullptr));
}

bool Microphone::IsOpen() { return device != 0; }

std::vector<Bytes> Microphone::Take(bool othersSpeak) {
  constexpr int StaysOpen = 8;  // packets, half a second: words end softly
  std::vector<Bytes> packets;
  std::array<int16_t, Talk::PacketSamples> samples;
  // What is less than a whole packet stays queued for the next call.
  while (device && SDL_GetQueuedAudioSize(device) >= sizeof samples) {
    SDL_DequeueAudio(device, samples.data(), sizeof samples);
    // A loud packet sets the count to 8 and a quiet one takes one off, so seven quiet packets
    // still go out after the last loud one.
    open = IsLoud(samples, othersSpeak) ? StaysOpen : std::max(0, open - 1);
    if (!open) continue;
    Bytes packet(Talk::LongestPacket);
    const int size = opus_encode(encoder, samples.data(), Talk::PacketSamples, packet.data(), Talk::LongestPacket);
    if (size <= 0) continue;
    packet.resize(static_cast<size_t>(size));
    packets.push_back(std::move(packet));
  }
  return packets;
}

TalkVoice::TalkVoice() {
  int fault = OPUS_OK;
  decoder = opus_decoder_create(Talk::Rate, 1, &fault);
}
TalkVoice::~TalkVoice() { opus_decoder_destroy(decoder); }

void TalkVoice::Add(int number, Bytes packet) {
  constexpr size_t MostHeld = 3, Most = 20;
  const std::lock_guard lock(guard);
  // Its place was already played or guessed, so it is dropped. From the next start on three
  // packets are gathered instead of two, 180 ms instead of 120.
  if (speaks && number < next) {
    held = MostHeld;  // they take longer than was thought
    return;
  }
  waiting.emplace(number, std::move(packet));
  if (waiting.size() > Most) waiting.erase(waiting.begin());
}

// The next packet; false while there is nothing to say.
bool TalkVoice::Next() {
  constexpr int MostGuessed = 5;
  if (waiting.size() < (speaks ? 1 : held)) return speaks = false;
  // A start begins at the lowest number waiting. Later, gaps of up to five packets are guessed:
  // with `next` at 10, a first packet 15 is waited for, but 16 is jumped to.
  if (const int first = waiting.begin()->first; !speaks || first > next + int64_t{MostGuessed}) next = first;
  speaks = true;
  // Lets Take interpolate across the border between two packets.
  samples.front() = samples.back();
  const auto found = waiting.find(next);
  next += next < std::numeric_limits<int>::max();
  const bool lost = found == waiting.end();
  // Without data Opus makes up a packet from what it decoded before.
  const int count =
      opus_decode_float(decoder, lost ? nullptr : found->second.data(),
                        lost ? 0 : static_cast<int>(found->second.size()), samples.data() + 1, Talk::PacketSamples, 0);
  if (!lost) waiting.erase(found);
  // A failed decode gives a negative count, and the whole packet becomes silence.
  std::fill(samples.begin() + 1 + std::max(0, count), samples.end(), 0.0f);
  return true;
}

void TalkVoice::Take(std::span<float> out) {
  constexpr double Step = static_cast<double>(Talk::Rate) / AudioSource::Rate;
  const std::lock_guard lock(guard);
  for (float& sample : out) {
    if (at >= Talk::PacketSamples) {
      if (!Next()) {
        sample = 0;
        continue;
      }
      // The fraction is kept, so that the steps stay even across packets: 960.2 goes on at 0.2.
      at -= Talk::PacketSamples;
    }
    const auto before = static_cast<size_t>(at);
    sample = std::lerp(samples[before], samples[before + 1], static_cast<float>(at - static_cast<double>(before)));
    at += Step;
  }
}
