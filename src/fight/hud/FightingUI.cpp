#include "fight/hud/FightingUI.h"

#include "engine/base/log.h"

void FightingUI::Show() { Pending("FightingUI::Show"); }
