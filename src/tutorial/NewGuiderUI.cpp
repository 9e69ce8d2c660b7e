#include "tutorial/NewGuiderUI.h"

#include "engine/base/log.h"

void NewGuiderUI::FightFirst() { Pending("NewGuiderUI::FightFirst"); }
void NewGuiderUI::CreateGuiderRoom(RoomMatchType, FightStyle) { Pending("NewGuiderUI::CreateGuiderRoom"); }
