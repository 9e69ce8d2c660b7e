/*
 * Builds the two buff messages, each as a new shared object filled from the arguments. BuffMessage
 * takes id and type from the buff's row, while BuffBreakMessage gets both as plain numbers, and
 * its seat lands in beBreakIDLoc instead of loc.
 */
#include "fight/skills/SkillMessage.h"

#include "data/CombatRows.h"

std::shared_ptr<BuffMessage> BuffMessage::Make(const Buff& buff, BuffStatue state, int buffIndexInList, int seat) {
  const auto message = std::make_shared<BuffMessage>();
  message->BuffID = buff.BuffID;
  message->buffType = buff.BuffType;
  message->buffIndexInList = buffIndexInList;
  message->loc = seat;
  message->buffstatue = state;
  return message;
}

std::shared_ptr<BuffBreakMessage> BuffBreakMessage::Make(int seat, int buffType, int buffIndexInList, int newValue,
                                                         int buffId) {
  const auto message = std::make_shared<BuffBreakMessage>();
  message->beBreakIDLoc = seat;
  message->buffType = buffType;
  message->buffIndexInList = buffIndexInList;
  message->newValue = newValue;
  message->buffID = buffId;
  return message;
}
