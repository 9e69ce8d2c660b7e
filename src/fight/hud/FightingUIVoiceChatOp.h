// Voice lines in a fight.
#pragma once

class Json;

class FightingUIVoiceChatOp {
 public:
  static void PlayerVoive(const Json& push);
};
