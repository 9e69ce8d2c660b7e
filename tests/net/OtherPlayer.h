// Somebody else on the servers, without a client: he says what he likes, and hears what they answer.
#pragma once

#include <chrono>
#include <map>
#include <string>
#include <vector>

#include "engine/base/json.h"
#include "engine/net/sockets.h"
#include "net/Frames.h"
#include "tests/HostProcess.h"

class OtherPlayer {
 public:
  // Registers, or comes back with his password.
  explicit OtherPlayer(const HostProcess& host, const std::string& name = "freund",
                       const std::string& password = "1234");
  // As another client of somebody who is there already, and whose place he takes.
  struct Session {
    std::string text;
  };
  OtherPlayer(const HostProcess& host, const Session& session);
  // What the login server says to him: his session, or why he doesn't get in.
  static Json Enter(const HostProcess& host, bool registers, const std::string& name, const std::string& password);

  void Says(int command, const Json& request);
  void Does(int tp, Json more = Json::Of({})) { Says(11, more.Set("tp", tp)); }  // an operation of his room
  Json Ask(int command, const Json& request);         // the answer; null when there is none within seconds
  int FightWith(OtherPlayer& guest);                  // in a room of his; the port of its fight server
  bool Hears(std::string_view words);                 // so far
  Json Last(int command);                             // that he was told; null: nothing yet
  const std::vector<std::pair<int, Json>>& Heard() {  // all of it
    Listen();
    return heard;
  }
  bool IsConnected() const { return link->State() != SocketState::Closed; }
  void Quits() { link->Close(); }

  int id = 0;
  std::string session;
  Json login;  // the reply

 private:
  void Listen();
  const std::shared_ptr<TcpSocket> link;
  AnswerStream stream;
  std::vector<std::pair<int, Json>> heard;
  std::map<int, Json> last;
  std::chrono::steady_clock::time_point spoke;
};
