// The part of GameCache that keeps what is said in rooms and fights.
#pragma once

#include <deque>

#include "core/ChatInfo.h"
#include "engine/base/event.h"

class ChatCache {
 public:
  // The last hundred of each, oldest first.
  static inline std::deque<ChatInfo> ChatList, voiceChatList;
  static inline std::deque<ChatInfo> ChatList2;          // text without invitations, to float over the screen
  static inline std::deque<ChatInfo> WillVoiceChatList;  // the voice that plays, and those that wait
  static inline bool isAutoPlayerInChatUI = false;       // voices are played as they come
  static inline Event<const ChatInfo&> ChatAdded;        // open windows show the line

  static void UpdateChatList(const ChatInfo& chatInfo);
};
