/*
 * Keeps a client's link to a game server and turns its frames into events. In the fixed events
 * phase Work runs for every live link: it tells once how connecting went, cuts the received bytes
 * into frames, and Handle raises the event for each kind. The public calls write frames through
 * Send, or packets through Packet once StartUdp has opened a socket. Packets carry the session
 * number that the LoggedIn frame brought, so the login has to come first.
 */
#include "engine/net/game_link.h"

#include "engine/base/log.h"
#include "engine/net/bytes.h"
#include "engine/net/sockets.h"
#include "engine/scene/engine.h"

// The link. Over TCP a frame is its length, its kind and an object. A packet of UDP is the number that the login gave,
// and a request.

namespace {

constexpr size_t longestFrame = 1 << 20;  // bytes
constexpr double helloPause = 0.5;        // seconds; packets get lost

// The value goes over the wire as one byte, Login as 0 up to Udp as 8, so a changed order changes
// the protocol.
enum class Frame : uint8_t { Login, JoinRoom, Request, LoggedIn, LoginRefused, RoomJoined, RoomRefused, Response, Udp };

}  // namespace

// A handler may drop its link: this lives on until the work is done, and is closed then.
struct GameLink::Data : std::enable_shared_from_this<Data> {
  explicit Data(GameLink& link) : link(link) { all.push_back(this); }
  ~Data() { std::erase(all, this); }
  // May run inside a handler, in the middle of Work. With held empty and taken 0, the erase that
  // follows there removes nothing.
  void Close() {
    tcp = nullptr;
    udp = nullptr;
    held.clear();
    taken = 0;
  }

  void Send(Frame kind, const GameObject& object) {
    if (!tcp) return;
    ByteWriter frame;
    // Holds the place of the length, which is known only after the object is written. It counts
    // the kind and the object but not itself: an object of 10 bytes gives 11.
    frame.I32(0);
    frame.U8(static_cast<uint8_t>(kind));
    object.WriteTo(frame.bytes);
    ByteWriter length;
    length.I32(static_cast<int32_t>(frame.bytes.size() - sizeof(int32_t)));
    std::ranges::copy(length.bytes, frame.bytes.begin());
    tcp->Send(std::move(frame.bytes));
  }

  void Work() {
    if (!tcp) return;
    if (!told && tcp->State() != SocketState::Connecting) {
      told = true;
      // A server that accepted and closed between two phases did connect, and what it sent before
      // is still handled below.
      const bool open = tcp->State() == SocketState::Open || tcp->End() == SocketEnd::ClosedByPeer;
      if (!open) tcp = nullptr;
      link.connected(open);
    }
    if (!tcp) return;
    const Bytes arrived = tcp->Receive();
    held.insert(held.end(), arrived.begin(), arrived.end());
    while (tcp && TakeFrame()) {
    }
    // Handled frames go in one erase after the loop, as each erase at the front moves all the
    // bytes behind it.
    held.erase(held.begin(), held.begin() + static_cast<ptrdiff_t>(std::exchange(taken, 0)));
    if (udp) {
      // The hello is repeated until the server's Udp frame comes over TCP.
      if (!udpUp && Time::Real() - helloTime >= helloPause) Hello();
      for (const Bytes& packet : udp->Receive())
        if (tcp) Handle(Frame::Response, GameObject::ReadFrom(packet));
    }
    // Waits until the last whole frames are handled, so ended comes after their events.
    if (tcp && told && tcp->State() == SocketState::Closed && held.empty()) End("connection lost");
  }

  bool TakeFrame() {
    ByteReader head(std::span(held).subspan(taken));
    // A negative length becomes 0, which the next line refuses: a frame has at least its kind.
    const auto length = static_cast<size_t>(std::max(head.I32(), 0));
    if (!head.Failed() && (length == 0 || length > longestFrame)) return End("malformed frame"), false;
    if (head.Failed() || head.Left() < length) {
      // The rest of this frame can't come any more. Dropping it empties held, which lets Work end
      // the link.
      if (tcp->State() == SocketState::Closed) taken = held.size();
      return false;
    }
    const auto kind = static_cast<Frame>(head.U8());
    const GameObject::Ptr object = GameObject::ReadFrom(head.Raw(length - 1));
    // Must come before Handle: a handler may close the link, which sets taken to 0, and adding
    // afterwards would point past the emptied buffer.
    taken += length + sizeof(int32_t);
    Handle(kind, object);
    return true;
  }

  void Handle(Frame kind, const GameObject::Ptr& object) {
    if (!object) return LogWarning("the game server sent what is no object");
    switch (kind) {
      case Frame::LoggedIn:
        session = object->GetInt("session");
        return link.loggedIn(object);
      case Frame::LoginRefused:
        return link.loginRefused(object);
      case Frame::RoomJoined:
        return link.roomJoined(object);
      case Frame::RoomRefused:
        return link.roomRefused(object);
      case Frame::Udp:
        udpUp = true;
        return link.udpStarted(object->GetBool("ok"));
      case Frame::Response:
        return link.response(object->GetText("c"), object->GetObject("p"));
      default:
        return;
    }
  }

  void End(const std::string& reason) {
    // Closed before the event, so a handler may connect again at once without losing the new
    // socket.
    Close();
    link.ended(reason);
  }

  // Tells the server where packets for this client go.
  void Hello() {
    helloTime = Time::Real();
    Packet("", std::make_shared<GameObject>());
  }

  void Packet(const std::string& command, const GameObject::Ptr& parameters) const {
    ByteWriter packet;
    packet.I32(session);
    GameObject().Put("c", command).Put("p", parameters).WriteTo(packet.bytes);
    udp->Send(packet.bytes);
  }

  GameLink& link;
  Settings settings;
  std::shared_ptr<TcpSocket> tcp;
  std::shared_ptr<UdpSocket> udp;
  Bytes held;
  size_t taken = 0;   // of these bytes
  bool told = false;  // whether connecting worked
  bool udpUp = false;
  double helloTime = 0;
  int session = 0;
  static inline std::vector<Data*> all;
};

static const InPhase events(Phase::FixedEvents, [] {
  using Links = decltype(GameLink::Data::all);
  // Goes over a copy, as handlers may make and destroy links. The search skips pointers whose link
  // went meanwhile, before they are followed.
  for (GameLink::Data* const link : Links(GameLink::Data::all))
    if (std::ranges::find(GameLink::Data::all, link) != GameLink::Data::all.end()) link->shared_from_this()->Work();
});

GameLink::GameLink() : data(std::make_shared<Data>(*this)) {}
// Work may still be running on the data; without a socket it stops touching the link.
GameLink::~GameLink() { data->Close(); }

void GameLink::Connect(const Settings& settings) {
  data->Close();
  data->settings = settings;
  data->told = data->udpUp = false;
  data->tcp = TcpSocket::Connect(settings.host, settings.port);
}

void GameLink::Disconnect() {
  if (data->tcp) data->End("client");
}

bool GameLink::Connected() const { return data->tcp && data->tcp->State() == SocketState::Open; }

void GameLink::Login(const std::string& user, const std::string& password, GameObject::Ptr parameters) {
  GameObject login;
  login.Put("user", user).Put("password", password).Put("zone", data->settings.zone);
  if (parameters) login.Put("p", parameters);
  data->Send(Frame::Login, login);
}

void GameLink::StartUdp() {
  data->udp = UdpSocket::Open(data->settings.udpHost, data->settings.udpPort);
  data->Hello();
}

void GameLink::JoinRoom(const std::string& room) {
  GameObject join;
  data->Send(Frame::JoinRoom, join.Put("room", room));
}

void GameLink::Request(const std::string& command, GameObject::Ptr parameters, bool udp) {
  // Without a UDP socket the request goes over TCP instead.
  if (udp && data->udp) return data->Packet(command, parameters);
  GameObject request;
  data->Send(Frame::Request, request.Put("c", command).Put("p", parameters));
}
