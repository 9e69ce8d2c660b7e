// The window and what comes from it: pointers, keys, closing, pausing.
#pragma once

#include "engine/base/maths.h"

class Window {
 public:
  static void* Open();  // an SDL_Window, or null
  static void* Handle();
  static void MoveMouse(Vec2 steps);  // as reported while it is captured, and as tests play it
};
