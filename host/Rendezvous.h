// Where clients find each other for a direct link: a list of who is there, and introductions. Who is in it is seen by
// the others with his address, so nobody is unless his client asks for it.
#pragma once

#include <asio.hpp>

#include <functional>

#include "fight/link/P2PMessages.h"

namespace host {

class Rendezvous {
 public:
  using Endpoint = asio::ip::udp::endpoint;
  Rendezvous(asio::io_context& loop, const Endpoint& here, std::function<bool(const LoginMessage&)> knows);
  int Port() const { return packets.local_endpoint().port(); }

 private:
  void Read();
  void Take(const LoginMessage& message);
  void Take(const LogoutMessage& message);
  void Take(const GetUsersMessage& message);
  void Take(const TranslateMessage& message);
  void Take(const auto&) {}  // isn't for a server
  bool IsHere(const CSMessage& message) const;
  void Send(const FormatterHelper::Object& message, const NetPoint& to);

  asio::ip::udp::socket packets;
  const std::function<bool(const LoginMessage&)> knows;
  std::array<uint8_t, 2048> buffer;
  Endpoint sender;
  NetPoint from;  // the same
  UserCollection users;
};

}  // namespace host
