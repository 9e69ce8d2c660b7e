#include "fight/hud/FightingUIVoiceChatOp.h"

#include "engine/base/log.h"

void FightingUIVoiceChatOp::PlayerVoive(const Json&) { Pending("FightingUIVoiceChatOp::PlayerVoive"); }
