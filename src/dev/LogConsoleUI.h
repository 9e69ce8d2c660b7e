// The console that developers once read on the phone. What is sent to it is dropped.
#pragma once

#include <string_view>

class LogConsoleUI {
 public:
  static inline int bsize = 0, bsize2 = 0;  // bytes sent and received
  static void Show() {}
  static void Debug(std::string_view) {}
};
