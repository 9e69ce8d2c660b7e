// The developers' display of frame rate and ping.
#pragma once

class ShowFPS {
 public:
  static inline int PingTime = 0;  // milliseconds
};
