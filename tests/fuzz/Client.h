// What the readers of a client need around them: scenes that aren't drawn, and a log that nobody reads.
#pragma once

#include <string_view>

#include "engine/base/log.h"
#include "engine/scene/engine.h"

inline void StartClient() {
  static const bool started = [] {
    SetLogListener([](LogLevel, std::string_view) {});
    Engine::Start({.drawing = false, .offscreen = true, .title = ""});
    return true;
  }();
  (void)started;
}

inline std::string_view TextOf(const uint8_t* data, size_t size) { return {reinterpret_cast<const char*>(data), size}; }
