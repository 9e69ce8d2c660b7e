// Fixed texts that the servers use.
#pragma once

#include <string_view>

class SystemParameter {
 public:
  static constexpr std::string_view SYSTEM_MAINTAIN = "系统正在维护";  // a fight server's error while it is serviced
};
