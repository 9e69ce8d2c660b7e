/*
 * These calls each pass their own name to Pending; the state given isn't used.
 */
#include "fight/ScenesManager.h"

#include "engine/base/log.h"

void ScenesManager::SetGameStaue(GameStatue) { Pending("ScenesManager::SetGameStaue"); }
void ScenesManager::ReSetRoomInfo() { Pending("ScenesManager::ReSetRoomInfo"); }
void ScenesManager::AddPlayerList() { Pending("ScenesManager::AddPlayerList"); }
