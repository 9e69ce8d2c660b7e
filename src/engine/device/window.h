// The window and what comes from it: pointers, keys, closing, pausing.
#pragma once

class Window {
 public:
  static void* Open();  // an SDL_Window, or null
  static void* Handle();
};
