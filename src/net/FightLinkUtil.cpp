#include "net/FightLinkUtil.h"
#include "engine/base/log.h"

#include "net/SocketLogic.h"

void FightLinkUtil::StopConnecting() { Pending("FightLinkUtil::StopConnecting"); }

void FightLinkUtil::Send(std::string_view, const Json&, OnReply callBack) {
  Pending("FightLinkUtil::Send");
  callBack({Outcome::NotSent, {}});
}
