/*
 * Writes lines to stderr with the seconds since start and passes them to an optional listener. One
 * lock covers both, so lines from several threads don't mix and reach the listener in the order
 * written.
 */
#include "engine/base/log.h"

#include <atomic>
#include <chrono>
#include <cstdio>
#include <mutex>
#include <set>

namespace {

// WriteLog doesn't test this; LogInfo does, before it spends time on formatting.
std::atomic<bool> enabled = false;
const std::chrono::steady_clock::time_point start = std::chrono::steady_clock::now();

struct Output {
  // Recursive because the listener runs under the lock: it may write to the log or replace the
  // listener from the same thread without a deadlock.
  std::recursive_mutex mutex;
  std::function<void(LogLevel, std::string_view)> listener;
};
Output& TheOutput() {
  // Left undeleted on purpose of lifetime: destructors of static objects can still log while the
  // program exits.
  static Output& output = *new Output;
  return output;
}

}  // namespace

void WriteLog(LogLevel level, std::string_view text) {
  static constexpr const char* names[] = {"", "warning: ", "error: "};
  Output& output = TheOutput();
  const std::lock_guard lock(output.mutex);
  const double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
  std::fprintf(stderr, "%8.3f %s%.*s\n", seconds, names[static_cast<int>(level)], static_cast<int>(text.size()),
               text.data());
  if (output.listener) output.listener(level, text);
}

void SetLogEnabled(bool on) { enabled = on; }
bool LogEnabled() { return enabled; }

void SetLogListener(std::function<void(LogLevel, std::string_view)> listener) {
  const std::lock_guard lock(TheOutput().mutex);
  TheOutput().listener = std::move(listener);
}

void Pending(const char* operation) {
  static std::set<std::string> told;
  if (told.insert(operation).second) WriteLog(LogLevel::Info, Format("{} is not built yet", operation));
}
