// The pool of effects: what has ended is used again for the next request of the same effect in the same colour.
#pragma once

#include <memory>
#include <string>

#include "engine/scene/component.h"

class EffectRecoveryManager {
 public:
  // Empty when there is no such effect. A new one comes active, a used one inactive, and everything about it is as its
  // last user left it.
  static Ref<SceneObject> GetEffectObject(const std::string& pathNameOrEffectName);
  static Ref<SceneObject> GetEffectGameObject(const std::string& pathNameOrEffectName, const Colour& EffectColor);
  // By its number in the table of art.
  static Ref<SceneObject> GetEffectGameObject(int effectRID, const Colour& EffectColor);
  // Outside the lists until it returns.
  static Ref<SceneObject> AddObjByEffectCache(const std::string& pathNameOrEffectName, const Colour& EffectColor);

  // Shows one that was taken from here, and gives it back; nothing happens with an empty one. Angles in degrees. What
  // has a sound is heard from whom it is shown on, or from its place.
  static Ref<SceneObject> ShowOn(Ref<SceneObject> parent, Ref<SceneObject> effect, Vec3 place = Vec3(0),
                                 Vec3 turn = Vec3(0), float size = 1);
  static Ref<SceneObject> ShowAt(Vec3 position, Ref<SceneObject> effect, Quat turn = Quat(1, 0, 0, 0));

  static void PreLoadEffObject(const std::string& effName);
  // Makes sure that one is ready.
  static void InitEffectGameObject(const std::string& pathNameOrEffectName, const Colour& EffectColor);

  // "hit[None]", "hit[1,0,0,1]"
  static std::string KeyOf(const std::string& name) { return name + "[None]"; }
  static std::string KeyOf(const std::string& name, const Colour& colour);
  static const std::vector<Ref<SceneObject>>& InUse(const std::string& key);

  static void AddEffectGameObjectToUnsingDic(const std::string& key, Ref<SceneObject> effect);
  // Ends every effect, in use or not, and forgets the templates.
  static void ClearAll();
};

enum class AudioPlayType : int32_t { 不播放 = 0, 开始时播放 = 1, 结束时播放 = 2 };  // none, at the start, at the end

// What every pooled effect carries: when it returns to the pool, and its sound.
class RecoveryTime : public Component {
 public:
  float Recovery_Time = 0;           // seconds of game time; 0 or less: no timed return
  int autoRecieveTime = 20;          // returns in any case after this time; 0 or less: never
  std::string pathNameOrEffectName;  // its key in the pool
  std::string nextEffectObjectName;  // an effect that follows this one
  int skillClipName = 0;
  AudioPlayType audioPlayType = AudioPlayType::开始时播放;
  bool isLoop = false;
  float clipLength = 0;               // seconds between two starts of a looped sound
  bool IsNeedToUnUsingEffect = true;  // false: a return only hides it
  bool IsDisableRecovery = true;      // hiding it returns it
  Ref<SceneObject> AniBoneTf;         // a bone that can be lent to a character

  void OnInitWithAudioSourceAndClip(Ref<class AudioSource> audioSource, int clipName = 0);
  void SoundHere() const;  // its sound, from where it stands
  void Recovery();
  void WaitForRecoveryWithTime();  // ends it now, and begins what follows
  void PauseRecovery();
  void ResumeRecovery();
  void ChangeAniBoneToPerson(Ref<SceneObject> person);
  void AniBoneReset();

  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;
  void OnDisabled() override;
  FIELDS(Recovery_Time, autoRecieveTime, pathNameOrEffectName, nextEffectObjectName, skillClipName, audioPlayType,
         isLoop, clipLength, IsNeedToUnUsingEffect, IsDisableRecovery, AniBoneTf)

 private:
  void Arm();
  Scope waits;  // ends at each deactivation
  Ref<AudioSource> playerAudioSource;
  bool isNotRecovery = false, isHasAniBone = false;
  float reRecovery_Time = 0;
  double nextLoopTime = 0;
};
