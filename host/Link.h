// One client on the logic server. What rules spoil, they spoil here.
#pragma once

#include <deque>

#include "host/Host.h"

namespace host {

class Link : public std::enable_shared_from_this<Link> {
 public:
  Link(Host& host, asio::ip::tcp::socket socket) : host(host), socket(std::move(socket)) {}
  void Start();
  void Close(bool reset = false);
  double SilentFor() const;  // seconds

  // The answer to the request that is being handled; "tp" is added.
  void Reply(Json reply);
  void Done() { Reply(Json::Of({{"succ", 1}})); }
  void Refuse(const std::string& why) { Reply(Json::Of({{"succ", 0}, {"msg", why}})); }
  void Push(int command, const Json& push);
  void Write(Bytes bytes);

  Host& host;
  Player* player = nullptr;  // after the login
  std::optional<Rule> rule;  // for the request that is being handled: its own, or one for any

 private:
  void Read();
  bool Handle(const RequestStream::Message& message);  // false: nothing more is read
  void Send(int command, std::string json);
  void WriteNext();
  void WatchSilence();

  asio::ip::tcp::socket socket;
  RequestStream stream;
  std::array<uint8_t, 16384> buffer;
  bool reads = false, closed = false;
  std::deque<Bytes> waiting;
  size_t waits = 0;  // bytes
  std::chrono::steady_clock::time_point heardAt = std::chrono::steady_clock::now();
  Bytes glued;  // held back, to come with what follows
  int command = 0;
  Json tp;
  std::optional<Rule> spoil;  // for the present answer
};

}  // namespace host
