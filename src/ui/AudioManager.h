// Music and sound effects by their number (AudioName, or a row of a table). Each lies in a small bundle of its own,
// which is read at the first use.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/base/maths.h"
#include "engine/base/ref.h"
#include "ui/AudioName.h"

class AudioSource;
class SceneObject;
class Routine;
class Sound;

class AudioManager {
 public:
  // Sounds of lobby and interface: the lobby reads them ahead, and they stay in memory.
  static constexpr int PreAudiolist[] = {AudioName::背包, AudioName::商店, AudioName::点击,    AudioName::主界面,
                                         AudioName::返回, AudioName::房间, AudioName::战斗开始};

  // What the player chose, kept for the next start. Volumes are 0..1.
  static bool Music();
  static bool Audio();
  static float MusicVolume();
  static float AudioVolume();
  static void SetMusic(bool on);
  static void SetAudio(bool on);
  static void SetMusicVolume(float volume);
  static void SetAudioVolume(float volume);
  static void InitSet();
  // Where music and effects come from for as long as the client runs.
  static void PlayOn(Ref<AudioSource> forMusic, Ref<AudioSource> forEffects);

  // Once, on the source for effects when none is given. `started` gets the length in seconds.
  static Ref<AudioSource> PlayAudio(int audioID, Ref<AudioSource> source = {},
                                    std::function<void(float seconds)> started = {});
  static void PlayAudioLoop(int audioID, Ref<AudioSource> source);
  // From a place in the world: the nearer it is, the louder.
  static constexpr float Earshot = 45;  // metres
  static void PlayAt(int audioID, Vec3 place);
  static void PlayLoopOn(int audioID, SceneObject& node);  // until that is switched off
  // Fades over. The music that plays goes on when it is asked for again, or when there is no such tune.
  static void ChangeMusic(int audioID, bool loop = true);

  // Calls back with null when there is no such sound.
  static void GetAudio(int audioID, std::function<void(std::shared_ptr<Sound>)> ready);
  static void PreLoadAudioSource(int audioID);
  static std::shared_ptr<Sound> GetClipWithName(int audioID);  // null unless it was read already
  // How loud a sound is on that source, after its own factor and the player's choice.
  static float GetAudioVolume(int audioID, Ref<AudioSource> source);
  // What the sound that it holds is worth by itself; 1 when that is none of ours.
  static float GetAudioVolume(Ref<AudioSource> source);
  static void ClearOtherSound();  // after a fight: keeps those of the lobby

 private:
  static void Apply();
  static Routine Load(std::string name);
  static Routine StopOldPlayNewMusic(int audioID, std::shared_ptr<Sound> next);
  static inline bool music = true, audio = true;
  static inline float musicVolume = 1, audioVolume = 1;
  static inline int lastMusicName = AudioName::无;
};
