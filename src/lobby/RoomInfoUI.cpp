#include "lobby/RoomInfoUI.h"

#include "engine/base/log.h"
#include "net/ServerAPI.h"

void RoomInfoUI::ShowMask() { Pending("RoomInfoUI::ShowMask"); }
void RoomInfoUI::SendForceStart() {
  constexpr int ForceStart = 19;
  ServerAPI::RoomCmdOpr(ForceStart);
}
void RoomInfoUI::LeaveRoom() { Pending("RoomInfoUI::LeaveRoom"); }
