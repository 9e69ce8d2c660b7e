// Programs that are linked without a server: one listens, the others connect to it. What they tell each other are
// messages: a number and bytes.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "engine/net/bytes.h"
#include "engine/net/sockets.h"

// One end of a link.
class PeerLink {
 public:
  explicit PeerLink(std::shared_ptr<TcpSocket> socket) : socket(std::move(socket)) {}
  bool Send(int16_t message, const Bytes& body = {});  // false: it isn't open
  void Close() { socket->Close(); }

 private:
  friend class Peers;
  std::shared_ptr<TcpSocket> socket;
  Bytes held;
  bool opened = false;
};

// All links of one side, and who hears what comes over them.
class Peers {
 public:
  // Heard without being sent. The numbers of messages are higher.
  enum : int16_t { Connected, Disconnected, Failed, FirstMessage };
  using Handler = std::function<void(PeerLink& link, ByteReader& body)>;

  static std::shared_ptr<Peers> Listen(int port);  // 0: any free one; null when another program has it
  static std::shared_ptr<Peers> Connect(const std::string& ip, int port);
  int Port() const { return listener->Port(); }  // of who listens
  void RegisterHandler(int16_t message, Handler handler) { handlers[message] = std::move(handler); }
  void SendToAll(int16_t message, const Bytes& body = {}) const;
  void Work();  // calls the handlers
  void Close();

 private:
  void Hear(PeerLink& link, int16_t message, std::span<const uint8_t> body = {});
  void Read(PeerLink& link);
  std::shared_ptr<TcpListener> listener;
  std::vector<std::shared_ptr<PeerLink>> links;
  std::map<int16_t, Handler> handlers;
};
