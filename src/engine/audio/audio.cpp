#include "engine/audio/audio.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include "engine/assets/bundle.h"
#include "engine/base/log.h"
#include "engine/render/renderers.h"
#include "engine/scene/engine.h"

// One sound that is heard. The device's thread moves it on.
struct AudioSource::Voice {
  std::shared_ptr<Sound> sound;
  float volume;
  bool loops, isOwn;  // isOwn: begun by Play
  float speed = 1;
  double next = 0;  // pair of its samples
  bool paused = false, stopped = false, over = false;
  float left = 0, right = 0, toLeft = 0, toRight = 0;  // how loud, and how loud in a moment
  std::shared_ptr<SoundStream> stream = nullptr;       // in the place of the sound

  void AddTo(std::span<float> mix);
};

std::vector<std::shared_ptr<AudioSource::Voice>> AudioSource::heard;

namespace {

constexpr int rate = AudioSource::Rate;
constexpr size_t MostVoices = 48;
constexpr float Loudest = 32767;  // of a sample

std::vector<AudioSource*> active;
bool isOpen = false, hasListener = false;
std::mutex opening;  // sounds are decoded on any thread
std::mutex mixing;   // guards what is heard

// SDL keeps notes for each thread that calls it, and frees only those of threads that it started itself.
struct ThreadNotes {
  ~ThreadNotes() { SDL_TLSCleanup(); }
};

// A fight is many times as loud as one sound. What is still too loud for the device turns all of it down, and it comes
// back slowly.
void Limit(std::span<float> samples) {
  static float gain = 1;
  constexpr float Room = 0.7f, Most = 0.9f, Return = 5.0f / rate;  // a fifth of a second
  for (size_t i = 0; i + 1 < samples.size(); i += 2) {
    const float peak = Room * std::max(std::abs(samples[i]), std::abs(samples[i + 1]));
    gain = std::min(gain + (1 - gain) * Return, peak > Most ? Most / peak : 1.0f);
    samples[i] *= gain * Room;
    samples[i + 1] *= gain * Room;
  }
}

bool Open() {
  const std::lock_guard lock(opening);
  if (isOpen) return true;
  const auto open = [](int pairs) { return Mix_OpenAudio(rate, AUDIO_F32SYS, 2, pairs) == 0; };
  const auto openSilent = [&] {
    SDL_QuitSubSystem(SDL_INIT_AUDIO);           // a driver that can't play would stay
    SDL_SetHint(SDL_HINT_AUDIODRIVER, "dummy");  // whoever names another one gets it
    return open(4096);
  };
  hasListener = Engine::Settings().drawing && !Engine::Settings().offscreen && open(1024);
  isOpen = hasListener || openSilent();
  SDL_SetHint(SDL_HINT_WAVE_TRUNCATION, "verystrict");  // as long as a WAV claims to be, or none
  if (!isOpen) LogWarning("no sound: {}", std::string_view(Mix_GetError()));
  if (hasListener)
    Mix_HookMusic(
        [](void*, uint8_t* bytes, int length) {
          AudioSource::Mix({reinterpret_cast<float*>(bytes), static_cast<size_t>(length) / sizeof(float)});
        },
        nullptr);
  return isOpen;
}

// Where nobody listens, sounds last as long.
const InPhase unheard(Phase::Layout, [] {
  if (isOpen && !hasListener) AudioSource::Skip(Time::UnscaledDelta());
});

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

// Pairs of samples that an OGG makes: its last page tells the number at its own rate. 0 when it doesn't.
size_t PairsOf(std::string_view ogg) {
  constexpr std::string_view Head("\1vorbis");  // then version, channels and rate
  const size_t head = ogg.find(Head), last = ogg.rfind("OggS");
  uint32_t own = 0;
  int64_t count = 0;
  if (head == ogg.npos || ogg.size() - head < Head.size() + 9 || ogg.size() - last < 14) return 0;
  std::memcpy(&own, ogg.data() + head + Head.size() + 5, sizeof(own));
  std::memcpy(&count, ogg.data() + last + 6, sizeof(count));
  constexpr int64_t Longest = 3600;  // seconds
  return own > 0 && count > 0 && count < Longest * own ? static_cast<size_t>(count * rate / own) : 0;
}

std::optional<std::vector<int16_t>> SamplesOf(std::span<const uint8_t> bytes, bool isWav) {
  SDL_RWops* const source = SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size()));
  Mix_Chunk* const chunk = isWav && IsSlow(source) ? nullptr : Mix_LoadWAV_RW(source, 0);
  SDL_RWclose(source);  // the library forgets that after some broken sounds
  if (!chunk) return std::nullopt;
  const auto* const samples = reinterpret_cast<const float*>(chunk->abuf);
  std::vector<int16_t> made(chunk->alen / sizeof(float) / 2 * 2);
  std::transform(samples, samples + made.size(), made.begin(),
                 [](float sample) { return static_cast<int16_t>(std::clamp(sample, -1.0f, 1.0f) * Loudest); });
  Mix_FreeChunk(chunk);
  return made;
}

}  // namespace

static const InPhase stop(Phase::Stop, [] {
  if (std::exchange(isOpen, false)) Mix_CloseAudio();
});

std::shared_ptr<Sound> Sound::Decode(std::span<const uint8_t> bytes) {
  thread_local const ThreadNotes notes;
  // The library would try a dozen more kinds.
  const std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
  const bool isWav = text.starts_with("RIFF"), isOgg = text.starts_with("OggS");
  if ((!isWav && !isOgg) || !Open()) return nullptr;
  const std::shared_ptr<Sound> sound(new Sound);
  sound->pairs = isOgg && !hasListener ? PairsOf(text) : 0;
  if (sound->pairs > 0) {
    sound->packed.assign(bytes.begin(), bytes.end());
    return sound;
  }
  std::optional<std::vector<int16_t>> samples = SamplesOf(bytes, isWav);
  if (!samples) return nullptr;
  sound->samples = std::move(*samples);
  sound->pairs = sound->samples.size() / 2;
  return sound;
}

const std::vector<int16_t>& Sound::Samples() {
  if (!packed.empty()) {
    samples = SamplesOf(std::exchange(packed, {}), false).value_or(std::vector<int16_t>());
    pairs = samples.size() / 2;
  }
  return samples;
}

float Sound::Seconds() const { return static_cast<float>(pairs) / rate; }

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
  std::erase_if(voices, [](const std::shared_ptr<Voice>& voice) {
    const std::lock_guard lock(mixing);
    return voice->isOwn && (voice->stopped = true);
  });
  Start(sound, 1, true);
}

void AudioSource::PlayOnce(std::shared_ptr<Sound> once, float volume) { Start(std::move(once), volume, false); }

void AudioSource::Start(std::shared_ptr<Sound> what, float volume, bool isOwn) {
  if (!what || !ActiveAndEnabled() || !Open()) return;
  const auto voice = std::make_shared<Voice>(Voice{std::move(what), volume, isOwn && loops, isOwn});
  if (varies > 0 && !isOwn) {
    static float turn = 0;  // each is far from the last one
    turn = std::fmod(turn + 0.618f, 1.0f);
    voice->speed = 1 + varies * (2 * turn - 1);
  }
  Apply(*voice);
  voice->left = voice->toLeft;
  voice->right = voice->toRight;
  const std::lock_guard lock(mixing);
  constexpr double AtOnce = 0.06 * rate;
  const auto hasBegun = [&](const std::shared_ptr<Voice>& other) {
    return other->sound == voice->sound && other->next < AtOnce;
  };
  if (!isOwn && std::ranges::any_of(voices, hasBegun)) return;  // twice at once is only louder
  if (heard.size() >= MostVoices) return;                       // more at once than anyone could tell apart
  heard.push_back(voice);
  voices.push_back(voice);
}

void AudioSource::PlayStream(std::shared_ptr<SoundStream> stream) {
  if (!ActiveAndEnabled() || !Open()) return;
  const auto voice = std::make_shared<Voice>(Voice{.volume = 1, .loops = false, .isOwn = false});
  voice->stream = std::move(stream);
  Apply(*voice);
  const std::lock_guard lock(mixing);
  heard.push_back(voice);
  voices.push_back(voice);
}

void AudioSource::Stop() {
  const std::lock_guard lock(mixing);
  for (const std::shared_ptr<Voice>& voice : voices) voice->stopped = true;
  voices.clear();
}

void AudioSource::Pause(bool paused) {
  const std::lock_guard lock(mixing);
  for (const std::shared_ptr<Voice>& voice : voices) voice->paused = paused;
}

void AudioSource::SetVolume(float volume) {
  this->volume = volume;
  for (const std::shared_ptr<Voice>& voice : voices) Apply(*voice);
}

void AudioSource::Apply(Voice& voice) const {
  constexpr float Beside = 0.7f, Near = 2;  // what is nearer than that moves towards the middle
  constexpr float Full = 0.13f;             // of the range: the eye stands a little behind who hears
  float loud = Clamp01(volume * voice.volume), side = 0;
  if (const Ref<Camera> camera = range > 0 ? Camera::Main() : nullptr) {
    const Vec3 way = camera->Object().DirectionToLocal(Position() - camera->Position());
    const float distance = glm::length(way), left = 1 - Clamp01((distance / range - Full) / (1 - Full));
    loud *= left * left;
    side = Beside * way.x / std::max(distance, Near);
  }
  const std::lock_guard lock(mixing);
  voice.toLeft = loud * std::min(1.0f, 1 - side);
  voice.toRight = loud * std::min(1.0f, 1 + side);
}

void AudioSource::OnLateFrame() {
  if (range > 0)
    for (const std::shared_ptr<Voice>& voice : voices) Apply(*voice);
  const std::lock_guard lock(mixing);
  std::erase_if(voices, [](const std::shared_ptr<Voice>& voice) { return voice->over; });
}

// No step is sudden, for each would click.
void AudioSource::Voice::AddTo(std::span<float> mix) {
  constexpr float Step = 1 / (0.004f * rate), Silent = 0.0005f;
  std::vector<float> said(stream ? mix.size() / 2 : 0);
  if (stream) stream->Take(said);
  const std::vector<int16_t> none, &samples = stream ? none : sound->Samples();
  const size_t count = samples.size() / 2;
  const bool ends = stopped || paused;
  const float wantedLeft = ends ? 0 : toLeft, wantedRight = ends ? 0 : toRight;
  for (size_t i = 0; i + 1 < mix.size(); i += 2) {
    if (ends && std::max(left, right) < Silent) {
      over = stopped;
      return;
    }
    if (!stream && next >= count) {
      if (!loops || count == 0) {
        over = true;
        return;
      }
      next -= count;
    }
    left += (wantedLeft - left) * Step;
    right += (wantedRight - right) * Step;
    if (stream) {
      mix[i] += said[i / 2] * left;
      mix[i + 1] += said[i / 2] * right;
      continue;
    }
    const auto pair = static_cast<size_t>(next), other = pair + 1 < count ? pair + 1 : loops ? 0 : pair;
    const auto part = static_cast<float>(next - static_cast<double>(pair));
    const auto between = [&](size_t side) {
      return std::lerp(static_cast<float>(samples[2 * pair + side]), static_cast<float>(samples[2 * other + side]),
                       part);
    };
    mix[i] += between(0) / Loudest * left;
    mix[i + 1] += between(1) / Loudest * right;
    next += speed;
  }
}

void AudioSource::Skip(float seconds) {
  const std::lock_guard lock(mixing);
  std::vector<float> said(static_cast<size_t>(seconds * rate));
  std::erase_if(heard, [&](const std::shared_ptr<Voice>& voice) {
    if (voice->stream) {
      voice->stream->Take(said);
      return voice->over = voice->stopped;
    }
    const auto count = static_cast<double>(voice->sound->pairs);
    if (!voice->paused) voice->next += seconds * rate * voice->speed;
    if (voice->loops && count > 0) voice->next = std::fmod(voice->next, count);
    return voice->over = voice->stopped || voice->next >= count;
  });
}

void AudioSource::Mix(std::span<float> samples) {
  std::ranges::fill(samples, 0.0f);
  const std::lock_guard lock(mixing);
  for (const std::shared_ptr<Voice>& voice : heard) voice->AddTo(samples);
  std::erase_if(heard, [](const std::shared_ptr<Voice>& voice) { return voice->over; });
  Limit(samples);
}
