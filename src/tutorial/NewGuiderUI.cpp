#include "tutorial/NewGuiderUI.h"

#include "engine/base/log.h"
#include "fight/flow/MapAction.h"

// Without the tutorial the player goes on to the lobby.
void NewGuiderUI::FightFirst() {
  Pending("NewGuiderUI::FightFirst");
  MapAction::EnterMain();
}
void NewGuiderUI::CreateGuiderRoom(RoomMatchType, FightStyle) {
  Pending("NewGuiderUI::CreateGuiderRoom");
  MapAction::EnterMain();
}
