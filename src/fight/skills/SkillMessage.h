// What a fighter tells the others of one step of a skill, and of its buffs.
#pragma once

#include <memory>
#include <vector>

#include "engine/base/maths.h"
#include "fight/fighter/FightEnums.h"

struct Buff;
enum class BuffStatue : int32_t { 开始 = 0, 结束 = 1 };

struct BaseMessage {
  virtual ~BaseMessage() = default;
};

struct SkillMessage : BaseMessage {
  int SkillID = 0;
  SkillState CSkillState = SkillState::开始;
  Vec3 StartPos{0}, EndPos{0}, PlayerDirction{0};
  float SkillPargam = 1;  // the skill's own value
  int SkillMsgIdx = 0;    // counts the sender's actions
};

// The sender was detected, and is outlined until he falls.
struct SeenMessage : BaseMessage {};

// What a fighter does to what a kind of fight is about: hits a monster, takes a box, fires the cannon. The mode reads
// it.
struct DeedMessage : BaseMessage {
  std::vector<int16_t> numbers;
};

struct BuffMessage : BaseMessage {
  int BuffID = 0, buffType = 0, buffIndexInList = 0, loc = 0;
  BuffStatue buffstatue = BuffStatue::开始;
  static std::shared_ptr<BuffMessage> Make(const Buff& buff, BuffStatue state, int buffIndexInList, int seat);
};

struct BuffBreakMessage : BaseMessage {
  int beBreakIDLoc = 0, buffType = 0, buffIndexInList = 0, newValue = 0, buffID = 0;
  static std::shared_ptr<BuffBreakMessage> Make(int seat, int buffType, int buffIndexInList, int newValue, int buffId);
};
