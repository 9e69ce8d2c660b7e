// The event hub: one topic for each kind of change that several screens react to. Raising calls every subscriber at
// once, in the order of subscription.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/event.h"
#include "engine/base/maths.h"
#include "engine/script/hook.h"

class Json;
struct CharacterItem;
struct DTSItem;
struct DTSMapItemData;
struct RoleFriend;
struct RoleItem;

enum class DTSNarrowType : int32_t {
  等待刷新毒圈 = 0,  // waiting for the next zone
  等待缩圈 = 1,      // waiting to shrink
  开始缩圈 = 2,      // shrinking
};

// For a topic X: RegX(owner, handler) subscribes until the owner is gone, UnRegX(owner) ends it before that,
// CallX(argument) raises it.
#define TOPIC_WITHOUT_CALL(name, ...)                                                         \
  static inline Event<__VA_ARGS__> name;                                                      \
  static void Reg##name(const Tracked& owner, typename Event<__VA_ARGS__>::Handler handler) { \
    HOOK("GameDelegateMgr.Reg" #name, Reg##name, owner, handler)                              \
    name.Add(owner, std::move(handler));                                                      \
  }                                                                                           \
  static void UnReg##name(const Tracked& owner) {                                             \
    HOOK("GameDelegateMgr.UnReg" #name, UnReg##name, owner)                                   \
    name.Remove(owner);                                                                       \
  }
#define TOPIC(name, ...)                                                  \
  TOPIC_WITHOUT_CALL(name, __VA_ARGS__)                                   \
  static void Call##name(__VA_ARGS__ __VA_OPT__(argument)) {              \
    HOOK("GameDelegateMgr.Call" #name, Call##name __VA_OPT__(, argument)) \
    name.Raise(__VA_OPT__(argument));                                     \
  }

// A template, so that all operations are made once and in one place, called or not: patch scripts look for them there.
template <class>
class Topics {
 public:
  TOPIC(RoleInfoChange)
  TOPIC(VoiceChange)
  TOPIC(EquipChange)
  TOPIC(ItemChange, const std::vector<RoleItem>&)  // what changed
  TOPIC(CurrencyChange)
  TOPIC(RoomChange, const Json&)
  TOPIC(MailChange, const Json&)
  TOPIC(TrinketChange)
  TOPIC(ActivityTimeChange)
  TOPIC(ActivityChange)
  TOPIC(CommonActivityChange, int)  // the activity's id
  TOPIC(NewYearActChange, int)
  TOPIC(LevelTaskChange)
  TOPIC(AchieveChange)
  TOPIC(ConfigChange)
  TOPIC(DayConfigChange)
  TOPIC(DayTaskChange, const Json&)
  TOPIC(BingoChange, const Json&)
  TOPIC(ChatChange, const Json&)
  TOPIC(FriendChange, const RoleFriend&)
  TOPIC(FriendMsgChange)
  TOPIC(GuildInfoChange)
  TOPIC(TeamInfoChange)
  TOPIC(TeamChatChange, const std::string&)  // a notice line
  TOPIC(DTSRoomInfoChange)
  TOPIC(DTSRelive)
  TOPIC_WITHOUT_CALL(DTSFightItemUDPChange, const std::vector<DTSItem>&)
  TOPIC(DTSFightPlayerEquipChange, const std::vector<uint8_t>&)  // seats
  TOPIC(DTSFightEquipChange)
  TOPIC(DoOperation, int)  // 1 move, 2 skill, 3 throw, 4 attack, 5 jump, 6 form change, 7 bag item
  TOPIC(DTSFightHujiaChange)
  TOPIC(DTSFightWeaponChange)
  TOPIC(DTSFightItemChange, const DTSMapItemData&)
  TOPIC(DTSFightBagChange)
  TOPIC(SettlementCallBack, const Json&)
  TOPIC(DTSSettlementCallBack, const Json&)
  TOPIC(OnEnterBox, const std::vector<CharacterItem>&)  // what the box holds
  TOPIC(OnExitBox)
  TOPIC(DTSNarrowCallBack, DTSNarrowType)
};
extern template class Topics<void>;

class GameDelegateMgr : public Topics<void> {
 public:
  static void CallDTSFightItemUDPChange(const std::vector<DTSItem>& items);  // nothing when there are none
};
#undef TOPIC
#undef TOPIC_WITHOUT_CALL
