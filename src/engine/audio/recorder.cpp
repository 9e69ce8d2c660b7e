/*
 * Captures microphone sound in SDL's queue and hands it back as one WAV in memory. Start opens the
 * device and lets it run; Stop puts what was queued behind a header made for its size and closes
 * the device. IsRecording builds the same header again and compares it byte by byte, so recordings
 * made before a change to Header no longer pass.
 */
#include "engine/audio/recorder.h"

#include <SDL.h>

#include "engine/base/log.h"
#include "engine/scene/engine.h"

namespace {

SDL_AudioDeviceID device = 0;
// Two bytes a sample: 8000 * 2 * 30 = 480000 bytes at most.
constexpr uint32_t HeaderSize = 44, MostBytes = Recorder::Rate * 2 * Recorder::MostSeconds;

void Write(std::vector<uint8_t>& bytes, std::string_view text) { bytes.insert(bytes.end(), text.begin(), text.end()); }
// Lowest byte first, whatever the machine's own order: 8000 in four bytes becomes 40 1F 00 00.
void Write(std::vector<uint8_t>& bytes, uint32_t number, int size) {
  for (int i = 0; i < size; ++i) bytes.push_back(static_cast<uint8_t>(number >> (8 * i)));
}

std::vector<uint8_t> Header(uint32_t size) {
  std::vector<uint8_t> wav;
  Write(wav, "RIFF");
  // The RIFF size leaves out the tag and itself: 1000 bytes of sound give 1036.
  Write(wav, size + HeaderSize - 8, 4);
  Write(wav, "WAVEfmt ");
  Write(wav, 16, 4);  // size of what follows: plain samples of one channel
  Write(wav, 1, 2);
  Write(wav, 1, 2);
  Write(wav, Recorder::Rate, 4);
  Write(wav, Recorder::Rate * 2, 4);
  Write(wav, 2, 2);
  Write(wav, 16, 2);
  Write(wav, "data");
  Write(wav, size, 4);
  return wav;
}

void Close() {
  if (device) SDL_CloseAudioDevice(std::exchange(device, 0));
}

}  // namespace

static const InPhase stop(Phase::Stop, Close);

bool Recorder::Start() {
  Close();
  if (SDL_InitSubSystem(SDL_INIT_AUDIO)) return false;
  const SDL_AudioSpec wanted{.freq = Rate, .format = AUDIO_S16LSB, .channels = 1, .samples = 512};
  SDL_AudioSpec got;
  device = SDL_OpenAudioDevice(nullptr, 1, &wanted, &got, 0);
  if (!device) LogInfo("no microphone: {}", std::string_view(SDL_GetError()));
  if (device) SDL_PauseAudioDevice(device, 0);
  return device != 0;
}

std::vector<uint8_t> Recorder::Stop() {
  if (!device) return {};
  const uint32_t size = std::min(SDL_GetQueuedAudioSize(device), MostBytes);
  std::vector<uint8_t> wav = Header(size);
  wav.resize(HeaderSize + size);
  SDL_DequeueAudio(device, wav.data() + HeaderSize, size);
  Close();
  return size ? wav : std::vector<uint8_t>();
}

float Recorder::Seconds(const std::vector<uint8_t>& wav) {
  return wav.size() < HeaderSize ? 0 : static_cast<float>(wav.size() - HeaderSize) / (Rate * 2);
}

bool Recorder::IsRecording(std::span<const uint8_t> wav) {
  // The size is checked first: first() needs that many bytes, and the cast would cut a huge size.
  return wav.size() > HeaderSize && wav.size() <= HeaderSize + MostBytes &&
         std::ranges::equal(wav.first(HeaderSize), Header(static_cast<uint32_t>(wav.size() - HeaderSize)));
}
