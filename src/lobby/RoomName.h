// What players call their rooms and teams.
#pragma once

#include <string>

class RoomName {
 public:
  static constexpr size_t Longest = 20;  // letters
  static bool Fits(const std::string& name);
  // Whether a name and a password, where there is to be one, can be sent. Tells the player what is wrong.
  static bool Accept(const std::string& name, bool locked, const std::string& password);
  static void TellTooLong();
};
