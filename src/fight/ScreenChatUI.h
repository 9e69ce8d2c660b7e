// Chat lines that float over the screen.
#pragma once

#include <string>

class ScreenChatUI {
 public:
  static void Show(const std::string& content);
};
