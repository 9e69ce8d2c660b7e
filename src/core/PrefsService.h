// Per-device choices in the local store. Every value has its key, its type and its default; every setter saves at once.
#pragma once

#include <string>

#include "core/GameEnums.h"
#include "engine/base/maths.h"

class PrefsService {
 public:
  static bool getMusic();
  static void setMusic(bool on);
  static bool getAudio();
  static void setAudio(bool on);
  static float getMusicVolume();  // 0..1
  static void setMusicVolume(float volume);
  static float getAudioVolume();
  static void setAudioVolume(float volume);
  static float getXsec();  // aim sensitivity, 0..1
  static void setXsec(float value);
  static float getYsec();
  static void setYsec(float value);

  static std::string GetUser();
  static void SetUser(const std::string& user);
  static std::string GetPwd();  // empty when the machine can't protect it
  static void SetPwd(const std::string& password);
  static int GetServerId();
  static void SetServerId(int id);
  static int GetEffectLevel();
  static void SetEffectLevel(int level);
};
