// The window and what comes from it: pointers, keys, closing, pausing.
#pragma once

class Window {
 public:
  static void* Open(bool softEdges);  // an SDL_Window, or null; again, it replaces the last one
  static void* Handle();
};
