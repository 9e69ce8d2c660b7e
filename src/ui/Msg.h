// The floating message through which errors and notices reach the player.
#pragma once

#include <string>
#include <string_view>

class Msg {
 public:
  // May hold colour tags. "{0}开启@芯片" puts the pieces after "@" into the first one.
  static void Show(std::string_view msg);
  static void ShowMsgErr(std::string_view content);
  static void ShowMsgSucc(std::string_view content);
};
