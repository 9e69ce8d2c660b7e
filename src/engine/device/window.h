// The window and what comes from it: pointers, keys, closing, pausing.
#pragma once

#include "engine/base/maths.h"

class Window {
 public:
  static void* Open();  // an SDL_Window, or null
  static void* Handle();
  static bool HasFocus();
  // Over the whole screen. F11 and Alt + Enter change it, too; the next start begins as this one ended.
  static void SetFullScreen(bool on);
  static bool IsFullScreen();
  static void MoveMouse(Vec2 steps);  // as reported while it is captured, and as tests play it
};
