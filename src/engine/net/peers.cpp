/*
 * Links programs directly and hands their messages to handlers by number. Work drives it all: it
 * takes in accepted sockets, tells of opened links, lets Read cut the bytes into messages, and
 * drops closed links. Connected, Disconnected and Failed go through Hear like messages from
 * outside.
 */
#include "engine/net/peers.h"

#include "engine/base/guard.h"

// On the wire a message is the length of its body, its number, and the body.

bool PeerLink::Send(int16_t message, const Bytes& body) {
  // The length has 16 unsigned bits. The cast below keeps them: 40000 goes out as -25536 and U16
  // reads 40000 again.
  if (socket->State() != SocketState::Open || body.size() > UINT16_MAX) return false;
  ByteWriter frame;
  frame.I16(static_cast<int16_t>(body.size()));
  frame.I16(message);
  frame.Raw(body);
  socket->Send(std::move(frame.bytes));
  return true;
}

std::shared_ptr<Peers> Peers::Listen(int port) {
  const auto peers = std::make_shared<Peers>();
  peers->listener = TcpListener::Open(port);
  return peers->listener ? peers : nullptr;
}

std::shared_ptr<Peers> Peers::Connect(const std::string& ip, int port) {
  const auto peers = std::make_shared<Peers>();
  peers->links.push_back(std::make_shared<PeerLink>(TcpSocket::Connect(ip, port)));
  return peers;
}

void Peers::SendToAll(int16_t message, const Bytes& body) const {
  for (const std::shared_ptr<PeerLink>& link : links) link->Send(message, body);
}

void Peers::Hear(PeerLink& link, int16_t message, std::span<const uint8_t> body) {
  const auto handler = handlers.find(message);
  if (handler == handlers.end()) return;
  ByteReader reader(body);
  // Calls a copy, as a handler may register another for its own number while it runs.
  Guarded("peer message", [&, call = handler->second] { call(link, reader); });
}

void Peers::Read(PeerLink& link) {
  const Bytes arrived = link.socket->Receive();
  link.held.insert(link.held.end(), arrived.begin(), arrived.end());
  // The bytes move to a local, so the body stays in place while handlers run. Of 10 bytes a
  // message with a body of 3 takes 7; the other 3 go back to held.
  const Bytes all = std::exchange(link.held, {});
  ByteReader reader(all);
  size_t taken = 0;
  while (link.socket->End() != SocketEnd::ClosedHere) {  // by a handler
    const size_t length = reader.U16();
    const int16_t message = reader.I16();
    const auto body = reader.Raw(length);
    if (reader.Failed()) break;
    taken = reader.Position();
    // Lower numbers are told by this side alone, so a peer can't feign a Disconnected.
    if (message >= FirstMessage) Hear(link, message, body);
  }
  link.held.assign(all.begin() + static_cast<ptrdiff_t>(taken), all.end());
}

void Peers::Close() {
  listener = nullptr;
  for (const std::shared_ptr<PeerLink>& link : std::exchange(links, {})) link->Close();
}

void Peers::Work() {
  if (listener)
    for (std::shared_ptr<TcpSocket>& socket : listener->Accept())
      links.push_back(std::make_shared<PeerLink>(std::move(socket)));
  // A copy, because handlers may close the links and the loop erases some.
  for (const std::shared_ptr<PeerLink>& link : std::vector(links)) {
    // Taken before Read: if it is Closed, the last bytes are in already and are heard before
    // Disconnected.
    const SocketState state = link->socket->State();
    if (state == SocketState::Connecting) continue;
    const bool wasOpen = state == SocketState::Open || link->socket->End() == SocketEnd::ClosedByPeer;
    if (wasOpen && !std::exchange(link->opened, true)) Hear(*link, Connected);
    Read(*link);
    if (state != SocketState::Closed) continue;
    std::erase(links, link);
    Hear(*link, link->opened ? Disconnected : Failed);
  }
}
