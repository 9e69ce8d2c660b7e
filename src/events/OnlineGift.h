// The box that opens after some minutes of play, and how long it takes until then.
#pragma once

#include "net/SocketLogic.h"

class OnlineGift {
 public:
  static int64_t SecondsLeft();
  static void Ask(OnReply then = {}) { Send(0, std::move(then)); }  // when it opens
  static void Claim(OnReply then) { Send(1, std::move(then)); }
  static void KeepTime();  // of the login, or of the last gift

 private:
  static void Send(int request, OnReply then);
};
