#include "fight/hud/DazhaoWarn.h"

#include "engine/base/log.h"

void DazhaoWarn::Show(const Skill&, PlayerControllerManager&) { Pending("DazhaoWarn::Show"); }
