// A client with servers of its own, on which it plays as a guest.
#pragma once

#include "engine/base/json.h"
#include "net/SocketLogic.h"
#include "tests/Fixture.h"
#include "tests/HostProcess.h"

class GuestTest : public ClientTest {
 protected:
  void SetUp() override;
  void Begin();  // the start's first screen
  bool AtLogin();
  static bool InLobby();
  bool LogInAsGuest();
  bool Play() {
    Begin();
    return AtLogin() && LogInAsGuest();
  }
  // In the player's room, on the servers only: what his client tells of it is paid as if he had fought.
  int BeginFight();                                       // the room
  Json Ask(const std::function<void(OnReply)>& request);  // the reply; null when the servers refuse
  HostProcess host;
};
