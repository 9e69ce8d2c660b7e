#include "lobby/RoomInfoUI.h"

#include "engine/base/log.h"

void RoomInfoUI::ShowMask() { Pending("RoomInfoUI::ShowMask"); }
void RoomInfoUI::LeaveRoom() { Pending("RoomInfoUI::LeaveRoom"); }
