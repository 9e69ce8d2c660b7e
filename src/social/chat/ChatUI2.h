// The chat window of the lobby, also over rooms.
#pragma once

#include "core/ChatInfo.h"

class ChatUI2 {
 public:
  // For a private talk `partner` names the other player by his sendId and targetName.
  static void Show(ChatType channel, const ChatInfo& partner = {});
};
