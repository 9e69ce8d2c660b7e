// The machine that the client runs on.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/maths.h"

class Keys {
 public:
  static constexpr int Escape = 27, Enter = 13, Backspace = 8, Tab = 9, Control = 1073742048;
  // SDL key codes; letters are their lower-case characters.
  static bool WentDown(int key);
  static bool Held(int key);
  static bool WentUp(int key);
  // Typed characters of this frame, for the focused field.
  static const std::string& Typed();
  static void StartText();  // typing begins: shows a keyboard where there is none
  static void StopText();
  // What the window system reports, and what tests and scripts play.
  static void Press(int key);
  static void Release(int key);
  static void Type(std::string_view text);
};

// A mouse that turns the view instead of pointing at something. Its buttons are keys meanwhile.
class Mouse {
 public:
  static constexpr int Left = 1, Right = 3;
  static bool Exists();          // it has moved since the start
  static void Capture(bool on);  // hidden, and without an edge to run against
  static Vec2 TakeSteps();       // since the last call, y up
};

enum class Network : uint8_t { None, Mobile, Local };

class Device {
 public:
  static std::string Platform();  // "Android device" unless set otherwise
  // What guests are known by. Players of earlier versions keep the one that their machine's name gave them; who starts
  // for the first time gets a number that nobody else on the machine can read.
  static std::string UniqueId();
  static void MakeId();
  static std::string Name();
  static std::string GraphicsName();
  static int64_t MemoryInUse();  // bytes that this process holds
  struct HeapSizes {
    int64_t used, size;  // bytes
  };
  static HeapSizes Heap();
  static Network Reachability();
  static void SetKeepAwake(bool awake);
  static void SetVerticalSync(int intervals);  // 1 or 2
  static void CopyText(std::string_view text);
  static std::string CopiedText();  // its first line
};
