// The edge between the engine and game code: an exception ends one call, is logged, and changes nothing else.
#pragma once

#include <string>
#include <string_view>
#include <typeinfo>

// Logs the exception that is being handled. `place` says which callback it ended.
void LogCaught(std::string_view place);

// As written in the code.
std::string ClassName(const std::type_info& type);

// Runs `call`; false when it threw.
template <class Call>
bool Guarded(std::string_view place, Call&& call) {
  try {
    call();
    return true;
  } catch (...) {
    LogCaught(place);
    return false;
  }
}
