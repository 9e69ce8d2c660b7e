// The edge between the engine and game code: an exception ends one call, is logged, and changes nothing else.
#pragma once

#include <string_view>

// Logs the exception that is being handled. `place` says which callback it ended.
void LogCaught(std::string_view place);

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
