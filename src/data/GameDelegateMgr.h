// The event hub: one topic for each kind of change that several screens react to. Raising calls every subscriber at
// once, in the order of subscription.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/event.h"
#include "engine/base/maths.h"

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
#define TOPIC_WITHOUT_CALL(name, ...)                                                                \
  static inline Event<__VA_ARGS__> name;                                                             \
  static void Reg##name(const Tracked& owner, auto handler) { name.Add(owner, std::move(handler)); } \
  static void UnReg##name(const auto& owner) { name.Remove(owner); }
#define TOPIC(name, ...)                     \
  TOPIC_WITHOUT_CALL(name, __VA_ARGS__)      \
  template <class... Args>                   \
  static void Call##name(Args&&... args) {   \
    name.Raise(std::forward<Args>(args)...); \
  }

class GameDelegateMgr {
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
  static void CallDTSFightItemUDPChange(const std::vector<DTSItem>& items);  // nothing when there are none
  TOPIC(DTSFightPlayerEquipChange, const std::vector<uint8_t>&)              // seats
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
#undef TOPIC
#undef TOPIC_WITHOUT_CALL
