/*
 * Puts every line into ChatList and some into a narrower list too, making room first, and raises
 * ChatAdded once the line is stored.
 */
#include "core/ChatCache.h"

static void Keep(std::deque<ChatInfo>& lines, const ChatInfo& line) {
  constexpr size_t MaxLines = 100;
  while (lines.size() >= MaxLines) lines.pop_front();
  lines.push_back(line);
}

void ChatCache::UpdateChatList(const ChatInfo& chatInfo) {
  if (chatInfo.isVoiceType) {
    Keep(voiceChatList, chatInfo);
  } else if (chatInfo.grid == 0) {
    Keep(ChatList2, chatInfo);
  }
  Keep(ChatList, chatInfo);
  ChatAdded(chatInfo);
}
