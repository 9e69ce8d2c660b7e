// The root object: starts the client, and holds what outlives every scene.
#pragma once

#include <memory>
#include <string>

#include "core/GameEnums.h"
#include "engine/base/event.h"
#include "engine/scene/component.h"

class AudioSource;
class LoginData;

class LiveForEver : public Component {
 public:
  static inline Ref<LiveForEver> Instance;
  static Ref<SceneObject> Root() { return Instance->Object(); }
  // Makes the root object with everything that stays: canvas, camera, loaders, sources of sound.
  static void Make();

  static inline float progress = 0;              // of the start, 0..1
  static inline std::string LoadMsg;             // what is being done
  static std::shared_ptr<LoginData> GLoginData;  // null until the passport server answered
  static inline int SelectServerID = 1;
  static inline bool isDownLoadResource = false;  // files are brought up to date first
  static inline HotFixLuaScriptsFrom hotFixLuaScriptsFrom = HotFixLuaScriptsFrom::AssetLoad;
  static inline bool isShowPwd = false;        // the login's choice, for this run
  static inline bool IsChangeAccount = false;  // a channel switched the account; the login goes on by itself

  Ref<AudioSource> MusicSource, EffectSource;
  Ref<SceneObject> NameAndTitles;    // name plates of fighters
  Ref<SceneObject> ScreenChats;      // chat lines that cross the screen
  int16_t serverMSGClock = 0;        // ticks of the running fight
  float ServerMSGClockTime() const;  // the same in seconds
  double LastPauseTime = 0;          // real seconds since the start
  Event<> OnResetTime;               // back from the background

  // Asks where the servers are, then goes on to the login.
  void LoadLoginData(int serverID);
  void ChangeAccount(const std::string& message);

  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;
  void OnPaused() override;
  void OnResumed() override;

 private:
  Routine StartUp();
  Routine UpdateResources();
  Routine LoadCoreBundles();
  Routine WaitChangeAccount(std::string message);
  std::string LoginDataUrl;
  bool passportAsked = false;
};
