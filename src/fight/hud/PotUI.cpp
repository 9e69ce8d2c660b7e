#include "fight/hud/PotUI.h"

#include "engine/base/log.h"

void PotUI::Close() { Pending("PotUI::Close"); }
