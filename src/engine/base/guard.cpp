/*
 * Logs the exception being handled, with repeats thinned out. LogCaught rethrows it to learn its
 * type, and LogFault counts the text, then offers it to TellFault before the log.
 */
#include "engine/base/guard.h"

#include <cxxabi.h>

#include <exception>
#include <map>
#include <memory>
#include <mutex>
#include <string>

#include "engine/base/faults.h"
#include "engine/base/log.h"

std::string ClassName(const std::type_info& type) {
  const std::unique_ptr<char, void (*)(void*)> text(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                    std::free);
  return text ? text.get() : type.name();
}

static void LogFault(std::string_view place, const std::exception* fault) {
  std::string text = Format("{}: {}", place, fault ? fault->what() : "unknown exception");
  // The same fault in every frame is told at growing distances.
  static std::mutex mutex;
  static std::map<std::string, int> seen;
  int count;
  {
    // Held for the count alone, so TellFault and WriteLog run without this lock.
    const std::lock_guard lock(mutex);
    count = ++seen[text];
  }
  // Lets powers of two through: 4 & 3 is 0, but 6 & 5 is 4 and returns.
  if ((count & (count - 1)) != 0) return;
  if (count > 1) text += Format(" (for the {}th time)", count);
  if (!TellFault || !TellFault(place, fault)) WriteLog(LogLevel::Error, text);
}

void LogCaught(std::string_view place) {
  try {
    // Needs an exception in flight: a bare throw outside a handler ends the program.
    throw;
  } catch (const std::exception& fault) {
    LogFault(place, &fault);
  } catch (...) {
    LogFault(place, nullptr);
  }
}
