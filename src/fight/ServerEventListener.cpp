/*
 * Each of these steps passes its own name to Pending. Neither the messages nor the rejoin flag are
 * read, and IsJoinFightServer and serverConfig aren't set here.
 */
#include "fight/ServerEventListener.h"

#include "engine/base/log.h"

void ServerEventListener::EnterFight() { Pending("ServerEventListener::EnterFight"); }
void ServerEventListener::ConnectToFightServer(const Json&) { Pending("ServerEventListener::ConnectToFightServer"); }
void ServerEventListener::ConnectFightServer(bool) { Pending("ServerEventListener::ConnectFightServer"); }
void ServerEventListener::ShowFightResult(const Json&) { Pending("ServerEventListener::ShowFightResult"); }
