/*
 * Sends team and matching requests as one kind of message, told apart by the number in `opr`, and
 * logs the room's state.
 */
#include "lobby/marry/OprMarry.h"

#include "core/Debuger.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "net/FightLinkUtil.h"
#include "net/SocketLogic.h"

void OprMarry::Send(OprMarry_Tpye opr, Json params, OnReply callBack) {
  FightLinkUtil::Send("OprMarryInfo", params.Set("opr", static_cast<int>(opr)), std::move(callBack));
}

void OprMarry::LogState() {
  const int state = static_cast<int>(GameCache::RoomInfo->state);
  // A number without a name is logged as digits.
  const std::string_view name = EnumName(static_cast<OprMarry_Tpye>(state));
  Debuger::Log("匹配操作状态：{}", name.empty() ? std::to_string(state) : std::string(name));
}
