// The way back to the login, which the room of the login opens.
#pragma once

class LoginDoor {
 public:
  static inline void (*open)() = nullptr;
  static void Return() {
    if (open) open();
  }
};
