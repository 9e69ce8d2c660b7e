#include "lobby/InteractionLogic.h"

#include "engine/base/log.h"

void InteractionLogic::DoInteraction(const Json&) { Pending("InteractionLogic::DoInteraction"); }
