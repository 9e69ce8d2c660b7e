// All that the servers keep of the player. They tell it at his login, and again whenever his client may have missed
// something: after a lost link, on a new day. Nothing of before is left then.
#pragma once

class Json;

class PlayerState {
 public:
  static void Begin(const Json& login);    // somebody has logged in
  static void Refresh(const Json& state);  // the same player goes on
};
