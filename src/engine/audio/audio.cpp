#include "engine/audio/audio.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include "engine/assets/bundle.h"
#include "engine/base/log.h"
#include "engine/render/renderers.h"
#include "engine/scene/engine.h"

struct Sound::Data {
  Mix_Chunk* chunk;
  ~Data() { Mix_FreeChunk(chunk); }
};

namespace {

constexpr int rate = 44100, channelCount = 48;
constexpr float bytesPerSecond = rate * 2 * sizeof(float);

std::vector<AudioSource*> active;
std::array<uint32_t, channelCount> tickets{};  // who uses a channel now
bool isOpen = false;
std::mutex opening;  // sounds are decoded on any thread

// SDL keeps notes for each thread that calls it, and frees only those of threads that it started itself.
struct ThreadNotes {
  ~ThreadNotes() { SDL_TLSCleanup(); }
};

// A channel whose sound has ended may serve another source by now.
bool Holds(int channel, uint32_t ticket) { return tickets[static_cast<size_t>(channel)] == ticket; }

// Many shots at once are louder than any device plays. All of it is turned down then, and comes back slowly.
void Limit(void*, uint8_t* bytes, int length) {
  static float gain = 1;
  constexpr float Most = 0.9f, Return = 5.0f / rate;  // a fifth of a second
  const std::span samples(reinterpret_cast<float*>(bytes), static_cast<size_t>(length) / sizeof(float));
  for (size_t i = 0; i + 1 < samples.size(); i += 2) {
    const float peak = std::max(std::abs(samples[i]), std::abs(samples[i + 1]));
    gain = std::min(gain + (1 - gain) * Return, peak > Most ? Most / peak : 1.0f);
    samples[i] *= gain;
    samples[i + 1] *= gain;
  }
}

bool Open() {
  const std::lock_guard lock(opening);
  if (isOpen) return true;
  const auto open = [] { return Mix_OpenAudio(rate, AUDIO_F32SYS, 2, 1024) == 0; };
  const auto openSilent = [&] {
    SDL_QuitSubSystem(SDL_INIT_AUDIO);  // a driver that can't play would stay
    return SDL_SetHint(SDL_HINT_AUDIODRIVER, "dummy") && open();
  };
  const bool hasListener = Engine::Settings().drawing && !Engine::Settings().offscreen;
  isOpen = (hasListener && open()) || openSilent();
  SDL_SetHint(SDL_HINT_WAVE_TRUNCATION, "verystrict");  // as long as a WAV claims to be, or none
  if (isOpen) {
    Mix_AllocateChannels(channelCount);
    Mix_SetPostMix(Limit, nullptr);
  } else {
    LogWarning("no sound: {}", std::string_view(Mix_GetError()));
  }
  return isOpen;
}

const AssetParser<Sound> parser([](const Bytes& bytes, const std::string& name, Bundle&) {
  const std::shared_ptr<Sound> sound = Sound::Decode(bytes);
  if (sound) sound->name = name.substr(0, name.rfind('.'));
  return std::static_pointer_cast<void>(sound);
});
const RegisterComponent<AudioSource> registered;

// The mixer makes room for a sample that lasts a second as well, and counts wrongly how much.
bool IsSlow(SDL_RWops* wav) {
  constexpr int Slowest = 4000;  // samples a second
  SDL_AudioSpec kind;
  uint8_t* samples = nullptr;
  uint32_t size = 0;
  if (!SDL_LoadWAV_RW(wav, 0, &kind, &samples, &size)) return true;
  SDL_FreeWAV(samples);
  SDL_RWseek(wav, 0, RW_SEEK_SET);
  return kind.freq < Slowest;
}

}  // namespace

static const InPhase stop(Phase::Stop, [] {
  if (std::exchange(isOpen, false)) Mix_CloseAudio();
});

std::shared_ptr<Sound> Sound::Decode(std::span<const uint8_t> bytes) {
  thread_local const ThreadNotes notes;
  // The library would try a dozen more kinds.
  const std::string_view kind(reinterpret_cast<const char*>(bytes.data()), std::min<size_t>(bytes.size(), 4));
  if ((kind != "OggS" && kind != "RIFF") || !Open()) return nullptr;
  SDL_RWops* const source = SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size()));
  Mix_Chunk* const chunk = kind == "RIFF" && IsSlow(source) ? nullptr : Mix_LoadWAV_RW(source, 0);
  SDL_RWclose(source);  // the library forgets that after some broken sounds
  if (!chunk) return nullptr;
  const std::shared_ptr<Sound> sound(new Sound);
  sound->data.reset(new Data{chunk});
  sound->seconds = static_cast<float>(chunk->alen) / bytesPerSecond;
  return sound;
}

Sound::~Sound() = default;

void AudioSource::OnEnabled() {
  active.push_back(this);
  if (playsAtOnce) Play();
}

void AudioSource::OnDisabled() {
  Stop();
  std::erase(active, this);
}

const std::vector<AudioSource*>& AudioSource::Active() { return active; }

void AudioSource::Play() {
  std::erase_if(voices, [](const Voice& voice) {
    if (voice.isOwn && Holds(voice.channel, voice.ticket)) Mix_HaltChannel(voice.channel);
    return voice.isOwn;
  });
  paused = false;
  Start(sound, 1, true);
}

void AudioSource::PlayOnce(std::shared_ptr<Sound> once, float volume) { Start(std::move(once), volume, false); }

void AudioSource::Start(std::shared_ptr<Sound> what, float volume, bool isOwn) {
  if (!what || !ActiveAndEnabled() || !Open()) return;
  const bool again = isOwn && loops;
  const int channel = Mix_PlayChannel(-1, what->data->chunk, again ? -1 : 0);
  if (channel < 0) return;  // more at once than anyone could tell apart
  const float seconds = what->Seconds();
  voices.push_back({std::move(what), channel, ++tickets[static_cast<size_t>(channel)], volume, seconds, again, isOwn});
  Apply(voices.back());
}

void AudioSource::Stop() {
  for (const Voice& voice : voices)
    if (Holds(voice.channel, voice.ticket)) Mix_HaltChannel(voice.channel);
  voices.clear();
}

void AudioSource::Pause(bool paused) {
  this->paused = paused;
  for (const Voice& voice : voices)
    if (Holds(voice.channel, voice.ticket)) paused ? Mix_Pause(voice.channel) : Mix_Resume(voice.channel);
}

void AudioSource::SetVolume(float volume) {
  this->volume = volume;
  for (const Voice& voice : voices) Apply(voice);
}

void AudioSource::Apply(const Voice& voice) const {
  if (!Holds(voice.channel, voice.ticket)) return;
  Mix_Volume(voice.channel, static_cast<int>(std::lround(Clamp01(volume * voice.volume) * MIX_MAX_VOLUME)));
  const Ref<Camera> camera = range > 0 ? Camera::Main() : nullptr;
  if (!camera) return;
  const Vec3 way = camera->Object().DirectionToLocal(Position() - camera->Position());
  const float side = glm::degrees(std::atan2(way.x, way.z)), distance = Clamp01(glm::length(way) / range);
  Mix_SetPosition(voice.channel, static_cast<int16_t>(side < 0 ? side + 360 : side),
                  static_cast<uint8_t>(distance * 255));
}

// Counts the frames' time and not the device's, so that a client without drawing agrees.
void AudioSource::OnLateFrame() {
  if (paused) return;
  for (Voice& voice : voices) {
    voice.left -= Time::UnscaledDelta();
    if (range > 0) Apply(voice);
  }
  std::erase_if(voices, [](const Voice& voice) { return !voice.loops && voice.left <= 0; });
}
