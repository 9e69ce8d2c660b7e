// The way into a fight, through it and out of it.
#pragma once

class Json;

class ServerEventListener {
 public:
  static void EnterFight();
  static void ConnectToFightServer(const Json& address);  // "serverIpPort" of the message that starts the fight
  static void ConnectFightServer(bool rejoin);
  static inline bool IsJoinFightServer = false;  // it took this client in
  static void ShowFightResult(const Json& settlement);
};
