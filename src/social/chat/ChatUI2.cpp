#include "social/chat/ChatUI2.h"

#include "engine/base/log.h"

void ChatUI2::Show(ChatType, const ChatInfo&) { Pending("ChatUI2::Show"); }
