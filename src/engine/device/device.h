// The machine that the client runs on.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/maths.h"

// What was done on the keyboard: a key that went down, or counts once more while it is held, or characters.
struct Stroke {
  int key = 0;  // 0: characters
  std::string text;
  bool shift = false, control = false;
};

class Keys {
 public:
  // SDL key codes; letters are their lower-case characters.
  static constexpr int Escape = 27, Enter = 13, Backspace = 8, Tab = 9, Space = 32, Delete = 127;
  static constexpr int Named = 1 << 30;  // and the key's place on the board
  static constexpr int F1 = Named + 58, F2 = F1 + 1, F3 = F1 + 2, F11 = F1 + 10, Home = Named + 74, End = Named + 77,
                       Right = Named + 79, Left = Named + 80, Down = Named + 81, Up = Named + 82, Control = Named + 224,
                       Shift = Named + 225, Alt = Named + 226;
  static bool WentDown(int key);
  static bool Held(int key);
  static bool WentUp(int key);
  // What the window system reports, and what tests and scripts play.
  static void Press(int key);
  static void Repeat(int key);
  static void Release(int key);
  static void Type(std::string_view text);

  // While somebody writes, keys are letters. Shows a keyboard where there is none.
  static void StartText();
  static void StopText();
  static bool Writing();
  // Of this frame, in their order: however quick somebody types, each one counts.
  static const std::vector<Stroke>& Strokes();
  // What an input method makes out of keys, before it is typed; and where on the screen that stands, in pixels, so that
  // its proposals come up there.
  static const std::string& Composed();
  static void Compose(std::string_view text);
  static void WriteAt(const Rectangle& place);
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
