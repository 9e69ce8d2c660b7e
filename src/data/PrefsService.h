// Per-device choices in the local store. Nothing is kept in memory, and every setter saves before it returns.
#pragma once

#include <functional>
#include <string>

#include "core/GameEnums.h"
#include "engine/base/event.h"
#include "engine/base/maths.h"
#include "engine/script/resulthook.h"
#include "engine/store/store.h"

enum class FunctionType : int32_t;
enum class OpenFuncType : int32_t;
class OnReply;

// A choice: its type, how it is read and written, its key, what a fresh installation has.
#define PREFERENCE(Type, get, set, key, fallback) \
  static Type get() {                             \
    HOOK_WITH_RESULT("PrefsService." #get, get)   \
    return Service::Read(key, Type(fallback));    \
  }                                               \
  static void set(const Type& value) {            \
    HOOK("PrefsService." #set, set, value)        \
    Service::Write(key, value);                   \
  }
// Where the player put a button of the fight's screen; `fallback` until then.
#define BUTTON_PLACE(name)                                                     \
  static Vec3 Get##name##Pos(const Vec3& fallback) {                           \
    HOOK_WITH_RESULT("PrefsService.Get" #name "Pos", Get##name##Pos, fallback) \
    return Service::ReadPlace(#name, fallback);                                \
  }                                                                            \
  static void Set##name##Pos(const Vec3& place) {                              \
    HOOK("PrefsService.Set" #name "Pos", Set##name##Pos, place)                \
    Service::WritePlace(#name, place);                                         \
  }

// A template, so that patch scripts find each of them, used or not.
template <class Service>
class Preferences {
 public:
  PREFERENCE(float, getMusicVolume, setMusicVolume, "musicvolume", 1)  // 0..1
  PREFERENCE(float, getAudioVolume, setAudioVolume, "audiovolume", 1)
  PREFERENCE(float, getXsec, setXsec, "xsec", 0.5f)  // aim sensitivity, 0..1
  PREFERENCE(float, getYsec, setYsec, "ysec", 0.5f)
  PREFERENCE(int, getSelectJoy, setSelectJoy, "SelectJoy", 1)      // type of the move stick, 1 or 2
  PREFERENCE(int, GetIsRumberPwd, SetIsRumberPwd, "isrunpwd", -1)  // remember the account: 1 yes, 2 no, -1 not asked
  PREFERENCE(std::string, GetOnlineTime, SetOnlineTime, "OnlineTime", "3600")  // ticks of 100 ns since the year 1
  PREFERENCE(int, GetDanMuToggle, SetDanMuToggle, "danMu", 1)                  // scrolling screen chat
  PREFERENCE(int, GetZhucheng2D, SetZhucheng2D, "Zhucheng2D", 0)
  PREFERENCE(std::string, GetIsDayModelTog, SetIsDayModelTog, "isdaymodel", "")  // by role, as UITool builds it
  PREFERENCE(int, GetDayModelTog, SetDayModelTog, "isdaymodel", 1)               // the same for all roles
  PREFERENCE(std::string, GetDayModel, SetDayModel, "daymodel", "")              // the last one that the lobby showed

  BUTTON_PLACE(JumpButton)
  BUTTON_PLACE(FightButton)
  BUTTON_PLACE(BombButton)
  BUTTON_PLACE(ChangeButton)
  BUTTON_PLACE(EngSkill)
  BUTTON_PLACE(LeftJoy2)
  BUTTON_PLACE(MiniMap)
  BUTTON_PLACE(HeadImg)
  BUTTON_PLACE(RightTop)
};
#undef PREFERENCE
#undef BUTTON_PLACE

class PrefsService : public Preferences<PrefsService> {
 public:
  static bool getMusic();
  static void setMusic(bool on);
  static bool getAudio();
  static void setAudio(bool on);

  // The remembered account. The password is kept under the machine's protected key, and not at all without one.
  static std::string GetUser();
  static void SetUser(const std::string& user);
  static std::string GetPwd();
  static void SetPwd(const std::string& password);

  static int GetServerId();  // 1 when the stored one is unknown
  static void SetServerId(int id);
  static int GetAreaIdFromResource(int fallback);
  static void SetAreaId(int id);

  static int GetEffectLevel();
  static bool HasEffectLevel();
  static void SetEffectLevel(int level);
  static void UseEffectLevel();  // the stored one, in everything that follows it
  static inline Event<> EffectLevelChanged;
  static int GetBattleVoiceLevel();
  static void SetBattleVoiceLevel(int level);
  static void SetPVPFight(bool on);  // of the logged-in role

  // Milestones of the start-up that were reported: ",1,4,". Setting one says whether it was there already.
  static std::string GetUploadStatus();
  static bool SetUploadStatus(int status);

  // Functions of the lobby whose opening was announced to the role. Before the login, and from level 0 on, all are.
  static bool GetGuiderFuncOpen(FunctionType type);
  static void SetGuiderFunc(FunctionType type, bool isOpen, const OnReply& callBack);
  static void SetGuiderFunc(int func, const OnReply& callBack);
  // The server has to know, and answers.
  static inline Event<int, const OnReply&> FunctionAnnounced;

  // The older announcements, from when each function was shown once: all were, and nothing is kept or answered.
  static bool GetFuncOpen(OpenFuncType);
  static void SetCharacterFunc(OpenFuncType, bool /*isOpen*/, const OnReply&);
  static void SetFunc(int /*func*/, const OnReply&);
  static void SetToFunc(OpenFuncType);

 private:
  friend class Preferences<PrefsService>;
  static int Read(const char* key, int fallback) { return Store::GetInt(key, fallback); }
  static float Read(const char* key, float fallback) { return Store::GetFloat(key, fallback); }
  static std::string Read(const char* key, const std::string& fallback) { return Store::GetText(key, fallback); }
  template <class T>
  static void Write(const char* key, const T& value) {
    Store::Set(key, value);
    Store::Save();
  }
  static Vec3 ReadPlace(const std::string& name, const Vec3& fallback);
  static void WritePlace(const std::string& name, const Vec3& place);
};
extern template class Preferences<PrefsService>;
