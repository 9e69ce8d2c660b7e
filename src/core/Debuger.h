// The one logger of the client. Silent unless switched on.
#pragma once

#include "engine/base/log.h"

class Debuger {
 public:
  // One switch for all three levels: errors are silent too while it is false.
  static inline bool EnableLog = false;

  template <class... Args>
  static void Log(std::string_view format, const Args&... args) {
    // Tested before Format, so a silent logger does no formatting; the arguments are still
    // evaluated by the caller.
    if (EnableLog) WriteLog(LogLevel::Info, Format(format, args...));
  }
  template <class... Args>
  static void LogWarning(std::string_view format, const Args&... args) {
    if (EnableLog) WriteLog(LogLevel::Warning, Format(format, args...));
  }
  template <class... Args>
  static void LogError(std::string_view format, const Args&... args) {
    if (EnableLog) WriteLog(LogLevel::Error, Format(format, args...));
  }
};
