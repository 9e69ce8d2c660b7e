// The way into a fight, through it and out of it.
#pragma once

#include <string>

class Json;

class ServerEventListener {
 public:
  // Loads the fight's map. Who plays alone with robots needs no fight server.
  static void EnterFight();
  static void JoinEnterFight();
  static void ConnectToFightServer(const Json& start);  // "serverIpPort" of the message that starts the fight
  static void ConnectFightServer(bool rejoin);
  static inline bool IsJoinFightServer = false;  // it took this client in
  static inline std::string serverConfig;        // host, port, id and zone of the last fight's server
  static void ShowFightResult(const Json& settlement);
};
