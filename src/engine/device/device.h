// The machine that the client runs on.
#pragma once

#include <cstdint>
#include <string>

enum class Key : uint16_t;

class Keys {
 public:
  static constexpr int Escape = 27;
  // SDL key codes; letters are their lower-case characters.
  static bool WentDown(int key);
  static bool Held(int key);
  static bool WentUp(int key);
  // Typed characters of this frame, for the focused field.
  static const std::string& Typed();
  static void Press(int key);  // for tests and scripts
  static void Release(int key);
};

enum class Network : uint8_t { None, Mobile, Local };

class Device {
 public:
  static std::string Platform();     // "Android device" unless set otherwise
  static std::string UniqueId();     // stays the same on one machine
  static std::string Name();
  static std::string GraphicsName();
  static Network Reachability();
  static void SetKeepAwake(bool awake);
  static void SetVerticalSync(int intervals);  // 1 or 2
  static void CopyText(std::string_view text);
};
