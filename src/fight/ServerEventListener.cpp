#include "fight/ServerEventListener.h"

#include "engine/base/log.h"

void ServerEventListener::EnterFight() { Pending("ServerEventListener::EnterFight"); }
void ServerEventListener::ConnectToFightServer(const Json&) { Pending("ServerEventListener::ConnectToFightServer"); }
