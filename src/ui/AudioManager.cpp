/*
 * Plays sounds and music by id and follows the player's volume settings. An id leads through its
 * ArtResource row to a file name, and GetAudio delivers the decoded sound: at once if
 * SoundResource has it, otherwise after Load has read it, while others who want the same name
 * queue in `waiting`. What is to be done with the sound is passed as a callback and may run within
 * the call or many frames later. PlayOn has to come before any loading, since Load runs on the
 * music source.
 */
#include "ui/AudioManager.h"

#include <future>

#include "core/BundleStore.h"
#include "data/ArtResource.h"
#include "data/GameCache.h"
#include "data/PrefsService.h"
#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "engine/audio/audio.h"
#include "engine/base/clock.h"

namespace {

constexpr float FadeTime = 0.5f;  // seconds, each way

using Ready = std::function<void(std::shared_ptr<Sound>)>;
// Several ids can point to one sound. Load enters only sounds that could be decoded, so no value
// is null and WithName may look into each.
std::map<int, std::shared_ptr<Sound>> SoundResource;
std::map<std::string, std::vector<std::pair<int, Ready>>> waiting;  // for the sounds of this name, which is being read
Running fade;
Ref<AudioSource> musicSource, effectSource;  // of the root object

// How loud the sound is by itself.
float Factor(int audioID) {
  // An unknown id is silent, not loud.
  const ArtResource* const row = GameCache::ArtResource.Find(audioID);
  return row ? ToFloat(row->Param) : 0;
}
// Many ids have the same tune.
std::string NameOf(int audioID) {
  // "x.mp3" becomes "x". An unknown id gives an empty name, for which Load reads no file and
  // answers null.
  const ArtResource* const row = GameCache::ArtResource.Find(audioID);
  return row ? Replace(row->Url, ".mp3", "") : "";
}
std::shared_ptr<Sound> WithName(const std::string& name) {
  const auto known = std::ranges::find(SoundResource, name, [](const auto& entry) { return entry.second->name; });
  return known == SoundResource.end() ? nullptr : known->second;
}
bool IsMusic(const AudioSource* source) { return musicSource.Get() == source; }

}  // namespace

void AudioManager::PlayOn(Ref<AudioSource> forMusic, Ref<AudioSource> forEffects) {
  musicSource = forMusic;
  effectSource = forEffects;
}

void AudioManager::InitSet() {
  // All four are read before the single Apply; the setters would write each value back and apply
  // it separately.
  music = PrefsService::getMusic();
  audio = PrefsService::getAudio();
  musicVolume = PrefsService::getMusicVolume();
  audioVolume = PrefsService::getAudioVolume();
  Apply();
}

bool AudioManager::Music() { return music; }
bool AudioManager::Audio() { return audio; }
float AudioManager::MusicVolume() { return musicVolume; }
float AudioManager::AudioVolume() { return audioVolume; }

void AudioManager::SetMusic(bool on) {
  PrefsService::setMusic(music = on);
  Apply();
}
void AudioManager::SetAudio(bool on) {
  PrefsService::setAudio(audio = on);
  Apply();
}
void AudioManager::SetMusicVolume(float volume) {
  PrefsService::setMusicVolume(musicVolume = volume);
  Apply();
}
void AudioManager::SetAudioVolume(float volume) {
  PrefsService::setAudioVolume(audioVolume = volume);
  Apply();
}

void AudioManager::Apply() {
  // Off counts as level 0 and leaves the stored volume alone, so switching on again brings back
  // the old loudness.
  const float musicLevel = music ? musicVolume : 0, effectLevel = audio ? audioVolume : 0;
  for (AudioSource* const source : AudioSource::Active())
    source->SetVolume(GetAudioVolume(source) * (IsMusic(source) ? musicLevel : effectLevel));
}

// By the sound's name, for the sounds of a fight are forgotten while the last one still plays.
float AudioManager::GetAudioVolume(Ref<AudioSource> source) {
  // With no sound to look up the factor is neutral.
  if (!source || !source->sound) return 1;
  for (const ArtResource& row : GameCache::ArtResource)
    if (AudioName::Holds(row.ID) && row.Url == source->sound->name) return ToFloat(row.Param);
  return 1;
}

float AudioManager::GetAudioVolume(int audioID, Ref<AudioSource> source) {
  // Without a source the settings for effects count. A factor of 0.5 at a volume of 0.8 gives 0.4,
  // and 0 when that kind is switched off.
  const bool isMusic = source && IsMusic(source.Get());
  return (isMusic ? music : audio) ? Factor(audioID) * (isMusic ? musicVolume : audioVolume) : 0;
}

std::shared_ptr<Sound> AudioManager::GetClipWithName(int audioID) {
  const auto found = SoundResource.find(audioID);
  return found == SoundResource.end() ? nullptr : found->second;
}

void AudioManager::GetAudio(int audioID, Ready ready) {
  if (const std::shared_ptr<Sound> sound = GetClipWithName(audioID)) {
    if (ready) ready(sound);
    return;
  }
  const std::string name = NameOf(audioID);
  // Has to be asked before the next line, which creates the entry; afterwards the answer would be
  // yes each time and no read would ever start.
  const bool underWay = waiting.contains(name);
  waiting[name].emplace_back(audioID, std::move(ready));
  if (!underWay) StartRoutine(*musicSource, Load(name));
}

// With an empty callback the sound only ends up in SoundResource.
void AudioManager::PreLoadAudioSource(int audioID) { GetAudio(audioID, {}); }

// Reads and decodes beside the main thread: a tune takes longer than a frame.
Routine AudioManager::Load(std::string name) {
  // A sound already known under another id also takes this frame, so only a hit by id is answered
  // within GetAudio.
  co_await NextFrame();
  const std::string path = "Audio/" + name + ".rs";
  std::shared_ptr<Sound> sound = WithName(name);
  // When the name is empty or the file missing, `sound` stays null and those who wait are still
  // told.
  if (!sound && !name.empty() && Files::Exists(BundleStore::FileOf(path))) {
    const BundleRequest request = BundleStore::Request(path);
    co_await Until([request] { return request.Done(); });
    const std::shared_ptr<Bundle> bundle = request.Result();
    if (const auto bytes = bundle ? bundle->Raw() : std::nullopt) {
      // A future cannot be copied but a shared pointer can, which lets the lambda below hold it.
      // Waiting zero seconds only asks whether it is done and does not block the frame.
      const auto decoded = std::make_shared<std::future<std::shared_ptr<Sound>>>(
          std::async(std::launch::async, [bytes = *bytes] { return Sound::Decode(bytes); }));
      co_await Until([decoded] { return decoded->wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
      sound = decoded->get();
    }
  }
  if (sound) sound->name = name;
  // The list is taken out before the callbacks run. One that asks for the same name again then
  // starts a new entry instead of changing the list that is being walked.
  const auto waited = waiting.extract(name);
  for (const auto& [audioID, ready] : waited.mapped()) {
    // Each waiting id gets its own entry, so its next request is a hit.
    if (sound) SoundResource[audioID] = sound;
    if (ready) Guarded("sound", [&] { ready(sound); });
  }
}

Ref<AudioSource> AudioManager::PlayAudio(int audioID, Ref<AudioSource> source, std::function<void(float)> started) {
  if (!effectSource) return {};  // there is nothing to play on yet
  if (!source) source = effectSource;
  GetAudio(audioID, [=](const std::shared_ptr<Sound>& sound) {
    // The source is tested here again, since it may have gone with its object while the sound was
    // read.
    if (!sound || !source) return;
    source->SetVolume(audio ? GetAudioVolume(source) * audioVolume : 0);
    source->PlayOnce(sound, GetAudioVolume(audioID, source));
    if (started) started(sound->Seconds());
  });
  // Comes back before the sound is necessarily loaded, and also when it turns out to be
  // unreadable; `started` is what tells that it plays.
  return source;
}

void AudioManager::PlayAudioLoop(int audioID, Ref<AudioSource> source) {
  source->loops = true;
  GetAudio(audioID, [=](const std::shared_ptr<Sound>& sound) {
    if (!source) return;
    source->sound = sound;
    // Passing effectSource makes the loop follow the settings for effects, whichever source it
    // plays on.
    source->SetVolume(GetAudioVolume(audioID, effectSource));
    source->Play();
  });
}

// What bursts is gone before its sound is: so that stands on nodes of its own, which take turns. Of several that burst
// together, drops of one swing for example, one is heard.
void AudioManager::PlayAt(int audioID, Vec3 place) {
  constexpr double AtOnce = 0.06;  // seconds
  constexpr float Together = 4;    // metres
  struct Speaker {
    Ref<AudioSource> source;
    int audioID = 0;
    double begun = 0;
  };
  static std::vector<Speaker> speakers;
  if (!effectSource) return;
  // The list outlives the scenes, their nodes do not. Those that are gone have to be removed
  // first, because the lines below use each source unchecked.
  std::erase_if(speakers, [](const Speaker& speaker) { return !speaker.source; });
  // The same id 0.03 seconds later and 2 metres away is dropped; after 0.1 seconds, or 5 metres
  // away, it is heard.
  for (const Speaker& other : speakers)
    if (other.audioID == audioID && std::abs(Time::Now() - other.begun) < AtOnce &&
        glm::distance(other.source->Position(), place) < Together)
      return;
  auto free = std::ranges::find_if(speakers, [](const Speaker& speaker) { return !speaker.source->Playing(); });
  if (free == speakers.end()) {
    const Ref<AudioSource> made = SceneObject::Make("Sound")->Add<AudioSource>();
    made->range = Earshot;
    made->varies = 0.06f;
    // Inserting can move the whole list, so the iterator is replaced by the one that insert
    // returns.
    free = speakers.insert(free, {made});
  }
  *free = {free->source, audioID, Time::Now()};
  free->source->Object().SetPosition(place);
  PlayAudio(audioID, free->source);
}

void AudioManager::PlayLoopOn(int audioID, SceneObject& node) {
  // A node has one source for this, so a second call replaces its loop instead of adding another.
  const Ref<AudioSource> source = node.GetOrAdd<AudioSource>();
  source->range = Earshot;
  PlayAudioLoop(audioID, source);
}

void AudioManager::ChangeMusic(int audioID, bool loop) {
  if (!musicSource) return;  // windows may end after it
  // Stores the new id and compares the old one: asking for the present tune again leaves it
  // playing without a new fade.
  if (std::exchange(lastMusicName, audioID) == audioID) return;
  musicSource->loops = loop;
  GetAudio(audioID, [=](const std::shared_ptr<Sound>& sound) {
    // If A is asked for and then B, a late A ends here and cannot push B aside.
    if (!sound || audioID != lastMusicName) return;  // something else was asked for meanwhile
    // Two fades at once would both set the volume of the one music source.
    fade.Stop();
    fade = StartRoutine(*musicSource, StopOldPlayNewMusic(audioID, sound));
  });
}

Routine AudioManager::StopOldPlayNewMusic(int audioID, std::shared_ptr<Sound> next) {
  const Ref<AudioSource> source = musicSource;
  const float before = source->volume;
  // When nothing can be heard the half second of fading out is skipped.
  if (source->sound && before > 0) {
    // Unscaled time, so the fade takes as long when the game is slowed or paused. From 0.8 the
    // volume is 0.4 after a quarter of a second.
    for (float time = 0; time < FadeTime; time += Time::UnscaledDelta()) {
      source->SetVolume(before * (1 - time / FadeTime));
      co_await NextFrame();
    }
  }
  source->Stop();
  source->sound = next;
  source->SetVolume(0);
  source->Play();
  for (float time = 0; time < FadeTime; time += Time::UnscaledDelta()) {
    source->SetVolume(GetAudioVolume(audioID, source) * time / FadeTime);  // the player may turn it down meanwhile
    co_await NextFrame();
  }
  // The loop's last step lies short of the full time, so the final volume is set here.
  source->SetVolume(GetAudioVolume(audioID, source));
}

void AudioManager::ClearOtherSound() {
  // Only the map lets go of the sounds outside PreAudiolist; asking for one of those ids again
  // goes through Load.
  std::erase_if(SoundResource, [](const auto& entry) {
    return std::ranges::find(PreAudiolist, entry.first) == std::end(PreAudiolist);
  });
}
