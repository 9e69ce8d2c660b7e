/*
 * Its preload step passes its own name to Pending, nothing more.
 */
#include "lobby/RankRoomReadyUI.h"

#include "engine/base/log.h"

void RankRoomReadyUI::PreLoad() { Pending("RankRoomReadyUI::PreLoad"); }
