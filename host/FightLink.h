// One client on the fight server.
#pragma once

#include <deque>

#include "engine/net/game_object.h"
#include "host/Host.h"

struct JoinServer;

namespace host {

class FightServer;
class ServedFight;

class FightLink : public std::enable_shared_from_this<FightLink> {
 public:
  enum class Frame : uint8_t {
    Login,
    JoinRoom,
    Request,
    LoggedIn,
    LoginRefused,
    RoomJoined,
    RoomRefused,
    Response,
    Udp
  };
  using Sent = std::shared_ptr<const Bytes>;

  FightLink(FightServer& server, asio::ip::tcp::socket socket) : server(server), socket(std::move(socket)) {}
  void Start();
  void Close(const char* why = nullptr);

  static GameObject Message(const std::string& command, const GameObject::Ptr& parameters);
  static Sent Written(Frame kind, const GameObject& object);
  void Send(Frame kind, const GameObject& object) { Send(Written(kind, object)); }
  void Send(Sent frame);  // those that come close together go out together
  void WriteGathered();

  void Complain(const char* sent);  // one line a second, however much he sends
  bool MaySend();                   // one more packet: those above so many a second are lost

  int role = 0, session = 0;  // after the login
  std::optional<asio::ip::udp::endpoint> address;
  int64_t talksUntil = 0;  // he takes part in the talk of his side

 private:
  void Read();
  bool TakeFrame();  // false: nothing more is read
  void Login(const GameObject& login);
  void Handle(const std::string& command, const GameObject& request);
  void TakeMessage(const GameObject& request);
  void Join(ServedFight* fight, const JoinServer& join, const GameObject::Ptr& answer);
  void Respond(const std::string& command, const GameObject::Ptr& parameters);
  void Write();

  FightServer& server;
  asio::ip::tcp::socket socket;
  std::array<uint8_t, 16384> buffer;
  Bytes held;
  std::deque<Sent> waiting;
  size_t underWay = 0;   // of those that wait
  bool gathers = false;  // since the last write
  int64_t lastFrame = 0, complained = 0, secondOfPackets = 0;
  double frames = 0;  // that have come faster than they may
  int packets = 0;
};

}  // namespace host
