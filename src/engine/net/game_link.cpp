#include "engine/net/game_link.h"

#include "engine/base/log.h"
#include "engine/net/bytes.h"
#include "engine/net/sockets.h"
#include "engine/scene/engine.h"

// Objects: a count of members; each its name, the number of its type, its value. Lists carry their length.

namespace {

using Value = GameObject::Value;

constexpr int deepest = 16;               // objects within objects
constexpr int mostMembers = 1000;         // of one object
constexpr size_t longestFrame = 1 << 20;  // bytes

template <class T>
constexpr bool isList = false;
template <class T>
constexpr bool isList<std::vector<T>> = true;

template <class T>
void Write(ByteWriter& writer, const T& value) {
  if constexpr (std::is_same_v<T, std::monostate>) {
  } else if constexpr (std::is_same_v<T, bool> || std::is_same_v<T, uint8_t>) {
    writer.U8(value);
  } else if constexpr (std::is_same_v<T, int16_t>) {
    writer.I16(value);
  } else if constexpr (std::is_same_v<T, int32_t>) {
    writer.I32(value);
  } else if constexpr (std::is_same_v<T, int64_t>) {
    writer.I64(value);
  } else if constexpr (std::is_same_v<T, float>) {
    writer.F32(value);
  } else if constexpr (std::is_same_v<T, double>) {
    writer.F64(value);
  } else if constexpr (std::is_same_v<T, std::string> || std::is_same_v<T, Bytes>) {
    writer.I32(static_cast<int32_t>(value.size()));
    writer.Raw(value);
  } else if constexpr (isList<T>) {
    writer.I32(static_cast<int32_t>(value.size()));
    for (const typename T::value_type item : value) Write(writer, item);
  } else {
    (value ? *value : GameObject()).WriteTo(writer.bytes);
  }
}

class Reader {
 public:
  explicit Reader(std::span<const uint8_t> bytes) : reader(bytes) {}
  GameObject::Ptr Object() {
    auto object = std::make_shared<GameObject>();
    if (++depth > deepest) return nullptr;
    const int count = reader.U16();
    if (count > mostMembers) return nullptr;  // each name is compared with all before it
    for (int left = count; left > 0 && !broken; --left) {
      const std::string name = Text(reader.U16());
      object->Put(name, Any(reader.U8(), std::make_index_sequence<std::variant_size_v<Value>>()));
      broken |= reader.Failed();
    }
    --depth;
    return broken || reader.Failed() ? nullptr : object;
  }
  bool AtEnd() const { return reader.Left() == 0; }

 private:
  std::string Text(size_t size) {
    const auto bytes = reader.Raw(size);
    return {bytes.begin(), bytes.end()};
  }
  size_t Size() { return static_cast<size_t>(std::max(reader.I32(), 0)); }

  template <size_t... Indices>
  Value Any(size_t type, std::index_sequence<Indices...>) {
    Value value;
    broken |= type >= sizeof...(Indices);
    ((type == Indices ? void(value = One<std::variant_alternative_t<Indices, Value>>()) : void()), ...);
    return value;
  }
  template <class T>
  T One() {
    if constexpr (std::is_same_v<T, std::monostate>) {
      return {};
    } else if constexpr (std::is_same_v<T, bool>) {
      return reader.U8() != 0;
    } else if constexpr (std::is_same_v<T, uint8_t>) {
      return reader.U8();
    } else if constexpr (std::is_same_v<T, int16_t>) {
      return reader.I16();
    } else if constexpr (std::is_same_v<T, int32_t>) {
      return reader.I32();
    } else if constexpr (std::is_same_v<T, int64_t>) {
      return reader.I64();
    } else if constexpr (std::is_same_v<T, float>) {
      return reader.F32();
    } else if constexpr (std::is_same_v<T, double>) {
      return reader.F64();
    } else if constexpr (std::is_same_v<T, std::string>) {
      return Text(Size());
    } else if constexpr (std::is_same_v<T, Bytes>) {
      const auto bytes = reader.Raw(Size());
      return {bytes.begin(), bytes.end()};
    } else if constexpr (isList<T>) {
      T list;
      // Every item takes a byte at least: a false length ends with the bytes.
      for (size_t left = Size(); left > 0 && !broken && !reader.Failed(); --left)
        list.push_back(One<typename T::value_type>());
      return list;
    } else {
      GameObject::Ptr object = Object();
      broken |= !object;
      return object;
    }
  }

  ByteReader reader;
  bool broken = false;
  int depth = 0;
};

template <class T>
const T& OrZero(const T* value) {
  static const T zero{};
  return value ? *value : zero;
}

}  // namespace

const Value* GameObject::Find(std::string_view key) const {
  for (const auto& [name, value] : members)
    if (name == key) return &value;
  return nullptr;
}

GameObject& GameObject::Put(std::string_view key, Value value) {
  if (const Value* const known = Find(key))
    *const_cast<Value*>(known) = std::move(value);
  else
    members.emplace_back(key, std::move(value));
  return *this;
}

bool GameObject::Has(std::string_view key) const { return Find(key) != nullptr; }
std::vector<std::string> GameObject::Keys() const {
  std::vector<std::string> keys;
  for (const auto& [name, value] : members) keys.push_back(name);
  return keys;
}
bool GameObject::GetBool(std::string_view key) const { return OrZero(Get<bool>(key)); }
uint8_t GameObject::GetByte(std::string_view key) const { return OrZero(Get<uint8_t>(key)); }
int16_t GameObject::GetShort(std::string_view key) const { return OrZero(Get<int16_t>(key)); }
int32_t GameObject::GetInt(std::string_view key) const { return OrZero(Get<int32_t>(key)); }
int64_t GameObject::GetLong(std::string_view key) const { return OrZero(Get<int64_t>(key)); }
float GameObject::GetFloat(std::string_view key) const { return OrZero(Get<float>(key)); }
double GameObject::GetDouble(std::string_view key) const { return OrZero(Get<double>(key)); }
const std::string& GameObject::GetText(std::string_view key) const { return OrZero(Get<std::string>(key)); }
const Bytes& GameObject::GetBytes(std::string_view key) const { return OrZero(Get<Bytes>(key)); }
const std::vector<GameObject::Ptr>& GameObject::GetObjects(std::string_view key) const {
  return OrZero(Get<std::vector<Ptr>>(key));
}
GameObject::Ptr GameObject::GetObject(std::string_view key) const {
  const Ptr* const object = Get<Ptr>(key);
  return object && *object ? *object : std::make_shared<GameObject>();
}

void GameObject::WriteTo(Bytes& bytes) const {
  ByteWriter writer;
  writer.bytes.swap(bytes);
  writer.I16(static_cast<int16_t>(members.size()));
  for (const auto& [name, value] : members) {
    writer.I16(static_cast<int16_t>(name.size()));
    writer.Raw(name);
    writer.U8(static_cast<uint8_t>(value.index()));
    std::visit([&](const auto& known) { Write(writer, known); }, value);
  }
  writer.bytes.swap(bytes);
}

GameObject::Ptr GameObject::ReadFrom(std::span<const uint8_t> bytes) {
  Reader reader(bytes);
  Ptr object = reader.Object();
  return reader.AtEnd() ? object : nullptr;
}

// The link. Over TCP a frame is its length, its kind and an object. A packet of UDP is the number that the login gave,
// and a request.

namespace {

enum class Frame : uint8_t { Login, JoinRoom, Request, LoggedIn, LoginRefused, RoomJoined, RoomRefused, Response, Udp };

}  // namespace

struct GameLink::Data {
  explicit Data(GameLink& link) : link(link) { all.push_back(this); }
  ~Data() { std::erase(all, this); }

  void Send(Frame kind, const GameObject& object) {
    if (!tcp) return;
    ByteWriter frame;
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
      const bool open = tcp->State() == SocketState::Open || tcp->End() == SocketEnd::ClosedByPeer;
      if (!open) tcp = nullptr;
      link.connected(open);
    }
    if (!tcp) return;
    const Bytes arrived = tcp->Receive();
    held.insert(held.end(), arrived.begin(), arrived.end());
    while (tcp && TakeFrame()) {
    }
    if (udp)
      for (const Bytes& packet : udp->Receive()) Handle(Frame::Response, GameObject::ReadFrom(packet));
    if (tcp && told && tcp->State() == SocketState::Closed && held.empty()) End("connection lost");
  }

  bool TakeFrame() {
    ByteReader head(held);
    const auto length = static_cast<size_t>(std::max(head.I32(), 0));
    if (head.Failed()) return false;
    if (length == 0 || length > longestFrame) return End("malformed frame"), false;
    if (head.Left() < length) {
      if (tcp->State() == SocketState::Closed) held.clear();
      return false;
    }
    const auto kind = static_cast<Frame>(head.U8());
    const GameObject::Ptr object = GameObject::ReadFrom(head.Raw(length - 1));
    held.erase(held.begin(), held.begin() + static_cast<ptrdiff_t>(length + sizeof(int32_t)));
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
        return link.udpStarted(object->GetBool("ok"));
      case Frame::Response:
        return link.response(object->GetText("c"), object->GetObject("p"));
      default:
        return;
    }
  }

  void End(const std::string& reason) {
    tcp = nullptr;
    udp = nullptr;
    held.clear();
    link.ended(reason);
  }

  GameLink& link;
  Settings settings;
  std::shared_ptr<TcpSocket> tcp;
  std::shared_ptr<UdpSocket> udp;
  Bytes held;
  bool told = false;  // whether connecting worked
  int session = 0;
  static inline std::vector<Data*> all;
};

static const InPhase events(Phase::FixedEvents, [] {
  using Links = decltype(GameLink::Data::all);
  for (GameLink::Data* const link : Links(GameLink::Data::all))
    if (std::ranges::find(GameLink::Data::all, link) != GameLink::Data::all.end()) link->Work();
});

GameLink::GameLink() : data(std::make_unique<Data>(*this)) {}
GameLink::~GameLink() = default;

void GameLink::Connect(const Settings& settings) {
  data->settings = settings;
  data->held.clear();
  data->told = false;
  data->udp = nullptr;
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
  Request("", std::make_shared<GameObject>(), true);
}

void GameLink::JoinRoom(const std::string& room) {
  GameObject join;
  data->Send(Frame::JoinRoom, join.Put("room", room));
}

void GameLink::Request(const std::string& command, GameObject::Ptr parameters, bool udp) {
  GameObject request;
  request.Put("c", command).Put("p", parameters);
  if (!udp || !data->udp) return data->Send(Frame::Request, request);
  ByteWriter packet;
  packet.I32(data->session);
  request.WriteTo(packet.bytes);
  data->udp->Send(packet.bytes);
}
