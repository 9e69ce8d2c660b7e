// The engine's log. Any thread may write to it.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <type_traits>

#include "engine/base/text.h"

enum class LogLevel { Info, Warning, Error };

void WriteLog(LogLevel level, std::string_view text);

// While off, only errors and warnings are written. Players run with it off.
void SetLogEnabled(bool enabled);
bool LogEnabled();

// A second reader of every line, such as a test; empty for none.
void SetLogListener(std::function<void(LogLevel, std::string_view)> listener);

template <class... Args>
void LogInfo(std::string_view format, const Args&... args) {
  if (LogEnabled()) WriteLog(LogLevel::Info, Format(format, args...));
}
template <class... Args>
void LogWarning(std::string_view format, const Args&... args) {
  WriteLog(LogLevel::Warning, Format(format, args...));
}
template <class... Args>
void LogError(std::string_view format, const Args&... args) {
  WriteLog(LogLevel::Error, Format(format, args...));
}

// Stands in the body of an operation that is not built yet: says so once and returns.
void Pending(const char* operation);
// The same for an operation with a callback: it is answered at once, with default values, so that nobody waits for
// ever.
template <class... Args>
void Pending(const char* operation, const std::function<void(Args...)>& callback) {
  Pending(operation);
  if (callback) callback(std::decay_t<Args>{}...);
}
