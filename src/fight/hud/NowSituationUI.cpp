#include "fight/hud/NowSituationUI.h"

#include "engine/base/log.h"

void NowSituationUI::Show() { Pending("NowSituationUI::Show"); }
