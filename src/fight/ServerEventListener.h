// Into a fight: with the fight server, or without one.
#pragma once

class Json;

class ServerEventListener {
 public:
  static void EnterFight();
  static void ConnectToFightServer(const Json& address);  // "serverIpPort" of the message that starts the fight
};
