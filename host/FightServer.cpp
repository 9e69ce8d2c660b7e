#include "host/FightServer.h"

#include <fcntl.h>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "fight/link/FightProtocol.h"
#include "host/Game.h"

namespace host {

using asio::ip::tcp;
using asio::ip::udp;

namespace {

enum class Frame : uint8_t { Login, JoinRoom, Request, LoggedIn, LoginRefused, RoomJoined, RoomRefused, Response, Udp };

constexpr size_t LongestFrame = 1 << 16;
constexpr int MostFrames = 1000, MostAtOnce = 6000;  // a second, from one client; and after a while without a network
constexpr size_t LongestMessage = 16384, MostEvents = 1024;
constexpr double PatienceWithNobody = 30, PatienceWithSlowMaps = 600;  // seconds

GameObject::Ptr Object() { return std::make_shared<GameObject>(); }

GameObject Message(const std::string& command, const GameObject::Ptr& parameters) {
  GameObject message;
  message.Put("c", command).Put("p", parameters);
  return message;
}

}  // namespace

// One client.
class FightLink : public std::enable_shared_from_this<FightLink> {
 public:
  FightLink(FightServer& server, tcp::socket socket) : server(server), socket(std::move(socket)) {}
  void Start() { Read(); }
  void Close(const char* why = nullptr) {
    if (!socket.is_open()) return;
    if (why) LogWarning("fight server: {} is out: {}", role, std::string_view(why));
    asio::error_code none;
    socket.close(none);
    server.Lose(*this);
  }

  using Sent = std::shared_ptr<const Bytes>;
  static Sent Written(Frame kind, const GameObject& object) {
    ByteWriter body;
    body.U8(static_cast<uint8_t>(kind));
    object.WriteTo(body.bytes);
    ByteWriter frame;
    frame.I32(static_cast<int32_t>(body.bytes.size()));
    frame.Raw(body.bytes);
    return std::make_shared<const Bytes>(std::move(frame.bytes));
  }
  void Send(Frame kind, const GameObject& object) { Send(Written(kind, object)); }
  void Send(Sent frame) {
    constexpr size_t Most = 20000;
    if (waiting.size() >= Most) return Close("nothing, and reads nothing");
    waiting.push_back(std::move(frame));
    if (underWay == 0) Write();
  }
  void Respond(const std::string& command, const GameObject::Ptr& parameters) {
    Send(Frame::Response, Message(command, parameters));
  }

  // One line a second, however much he sends.
  void Complain(const char* sent) {
    if (const int64_t second = Now() / 1000; std::exchange(complained, second) != second)
      LogWarning("fight server: {} sent {}", role, std::string_view(sent));
  }
  // Packets above that many a second are lost.
  bool MaySend() {
    constexpr int MostPackets = 60;
    if (const int64_t second = Now() / 1000; std::exchange(secondOfPackets, second) != second) packets = 0;
    return ++packets <= MostPackets;
  }

  int role = 0, session = 0;
  std::optional<udp::endpoint> address;
  int64_t talksUntil = 0;  // he takes part in the talk of his side

 private:
  void Read() {
    socket.async_read_some(asio::buffer(buffer),
                           [this, self = shared_from_this()](const asio::error_code& fault, size_t size) {
                             if (fault) return Close();
                             held.insert(held.end(), buffer.begin(), buffer.begin() + static_cast<ptrdiff_t>(size));
                             while (socket.is_open() && TakeFrame()) {
                             }
                             if (socket.is_open()) Read();
                           });
  }

  bool TakeFrame() {
    ByteReader reader(held);
    const uint32_t length = reader.U32();
    if (reader.Failed()) return false;
    if (length == 0 || length > LongestFrame) return Close("a frame that can't be"), false;
    if (reader.Left() < length) return false;
    const auto kind = static_cast<Frame>(reader.U8());
    const GameObject::Ptr object = GameObject::ReadFrom(reader.Raw(length - 1));
    held.erase(held.begin(), held.begin() + static_cast<ptrdiff_t>(length + sizeof(length)));
    if (!object) return Close("what is no object"), false;
    if (server.host.rules.Take("fight:link")) return Close("a rule"), false;
    const int64_t now = Now(), passed = std::max<int64_t>(0, now - std::exchange(lastFrame, now));
    frames = std::max(0.0, frames - static_cast<double>(passed) / 1000 * MostFrames) + 1;
    if (frames > MostAtOnce) return Close("a flood"), false;
    if (kind == Frame::Login)
      Login(*object);
    else if (role == 0)
      return Close("not logged in"), false;
    else if (kind == Frame::JoinRoom)
      Send(Frame::RoomJoined, *object);
    else if (kind == Frame::Request)
      Handle(object->GetText("c"), *object->GetObject("p"));
    return true;
  }

  void Login(const GameObject& login) {
    const Player* const player = server.host.state.BySession(login.GetText("password"));
    GameObject answer;
    if (!player || std::to_string(player->id) != login.GetText("user") || !server.FightOf(player->id))
      return Send(Frame::LoginRefused, answer.Put("errorMessage", std::string("请重新登录")));
    // The newer one stays.
    if (const std::shared_ptr<FightLink> before = server.LinkOf(player->id); before && before.get() != this)
      before->Close();
    role = player->id;
    do session = static_cast<int>(server.random() >> 1);
    while (session == 0 || server.links.contains(session));
    server.links[session] = server.byRole[role] = shared_from_this();
    Send(Frame::LoggedIn, answer.Put("session", session));
  }

  void Handle(const std::string& command, const GameObject& request) {
    ServedFight* const fight = server.FightOf(role);
    const auto answer = Object();
    FightNews news;
    const auto join = request.As<JoinServer>();
    if (request.Has("sc")) answer->Put("sc", request.GetText("sc"));
    if (command == "d") {
      const Bytes& message = request.GetBytes("m");
      ByteReader sender(message);
      const ServedFight* const hears = fight ? fight : server.LastFightOf(role);
      if (!hears) return;
      if (message.size() > LongestMessage || !hears->MaySpeakFor(role, sender.I32()))
        return Complain("a message that isn't his");
      const auto relayed = Object();
      relayed->Put("m", message).Put("t", request.GetInt("t"));
      if (request.GetBool("mode") && role == hears->Decider()) relayed->Put("mode", true);
      if (fight && request.GetBool("stays")) fight->Keep(*relayed);
      return server.Relay(*hears, relayed, role);
    }
    if (command == "JoinServer") {
      if (!fight || fight->number != join.grid) {
        answer->Put("ds", std::string("战斗已经结束"));
        return Respond(command, answer);
      }
      if (join.reconnect) {
        const ServedFight::Memory memory = fight->Remember(role);
        news.xyz = memory.place, news.die = memory.deaths, news.kill = memory.kills;
        if (!memory.weapons.empty()) news.weaponId = memory.weapons;
        if (memory.pad) news.relivePoint = memory.pad;
      }
      fight->SetOnline(role, true);
      server.ShareRobots(*fight);
      if (!join.rt.empty()) fight->SetReturns(role, join.rt);
      news.robot = fight->Drivers(), news.ow = fight->Decider();
      if (fight->HasBegun()) news.crt = static_cast<float>(fight->SecondsLeft());
    } else if (command == "SetFightRoomInfo") {
      if (fight) fight->SetPads(role, request.GetInt("mlc"));
    } else if (command == "LeaveServer") {
      server.Leave(role);
    }
    answer->Put("dt", GameObject::Of(news));
    Respond(command, answer);
    if (!join.reconnect || !fight) return;
    for (const GameObject::Ptr& missed : fight->KeptSince(join.since.value_or(0))) Respond("f", missed);
  }

  // All that has gathered at once.
  void Write() {
    std::vector<asio::const_buffer> frames;
    for (const Sent& frame : waiting) frames.push_back(asio::buffer(*frame));
    underWay = frames.size();
    asio::async_write(socket, frames, [this, self = shared_from_this()](const asio::error_code& fault, size_t) {
      if (fault) return Close();
      waiting.erase(waiting.begin(), waiting.begin() + static_cast<ptrdiff_t>(std::exchange(underWay, 0)));
      if (!waiting.empty()) Write();
    });
  }

  FightServer& server;
  tcp::socket socket;
  std::array<uint8_t, 16384> buffer;
  Bytes held;
  std::deque<Sent> waiting;
  size_t underWay = 0;  // of those that wait
  int64_t lastFrame = 0, complained = 0, secondOfPackets = 0;
  double frames = 0;  // that have come faster than they may
  int packets = 0;
};

FightServer::FightServer(Host& host, int wanted)
    : host(host), acceptor(host.loop), packets(host.loop), timer(host.loop, std::chrono::steady_clock::now()) {
  port = host.Take("fight", wanted, [this](int at) { return Listen(at); });
  packets.non_blocking(true);
  Accept();
  ReadPackets();
  Tick();
}

FightServer::~FightServer() = default;

// TCP and UDP on one port.
int FightServer::Listen(int wanted) {
  acceptor = tcp::acceptor(host.loop, host.Here(wanted));
  const tcp::endpoint here = acceptor.local_endpoint();
  packets = udp::socket(host.loop, {here.address(), here.port()});
  for (const int socket : {acceptor.native_handle(), packets.native_handle()}) fcntl(socket, F_SETFD, FD_CLOEXEC);
  return here.port();
}

std::string FightServer::Address() const { return Format("{}:{}:fight:1", host.machine, port); }

void FightServer::Accept() {
  acceptor.async_accept([this](const asio::error_code& fault, tcp::socket socket) {
    if (fault == asio::error::operation_aborted) return;
    if (!fault) {
      socket.set_option(tcp::no_delay(true));
      std::make_shared<FightLink>(*this, std::move(socket))->Start();
    }
    if (!fault) return Accept();
    constexpr double Pause = 0.5;  // there was no room for one more
    host.After(Pause, [this] { Accept(); });
  });
}

// Packets

void FightServer::ReadPackets() {
  packets.async_receive_from(asio::buffer(buffer), sender, [this](const asio::error_code& fault, size_t size) {
    if (fault == asio::error::operation_aborted) return;
    if (!fault)
      Through("fight:up", [this, packet = Bytes(buffer.begin(), buffer.begin() + static_cast<ptrdiff_t>(size)),
                           from = sender] { TakePacket(packet, from); });
    ReadPackets();
  });
}

void FightServer::TakePacket(const Bytes& packet, const Endpoint& from) {
  ByteReader reader(packet);
  const auto found = links.find(reader.I32());
  if (found == links.end()) return;
  const std::shared_ptr<FightLink> link = found->second;
  const GameObject::Ptr object = GameObject::ReadFrom(reader.Raw(reader.Left()));
  if (!link->MaySend()) return;
  if (!object) return link->Complain("a packet that is no object");
  if (!std::exchange(link->address, from)) {
    GameObject up;
    link->Send(Frame::Udp, up.Put("ok", true));
  }
  ServedFight* const fight = FightOf(link->role);
  if (fight && object->GetText("c") == "v") return PassVoice(*fight, *link, *object->GetObject("p"));
  if (object->GetText("c") != "mdfw" || !fight) return;
  const auto told = object->GetObject("p")->As<ClientNews>();
  const std::optional<ClientRecord> record = ClientRecord::Read(told.mdfw, fight->Places());
  if (!record || told.hp.size() > MostEvents) return link->Complain("a record that can't be read");
  const bool began = fight->HasBegun();
  fight->Take(link->role, {.record = *record,
                           .time = told.t,
                           .first = told.hn,
                           .events = told.hp,
                           .standing = told.ms.value_or(std::vector<int16_t>()),
                           .weapons = told.nw.value_or(std::vector<int32_t>())});
  if (!began) TellTime(*fight);
}

// Nobody hears who doesn't take part himself. He is only told now and then that somebody talks.
void FightServer::PassVoice(const ServedFight& fight, FightLink& link, const GameObject& voice) {
  constexpr size_t Longest = 400;
  constexpr int64_t TakesPart = 3000;  // milliseconds after a packet
  constexpr int Seldom = 32;           // packets: two seconds of talk
  VoiceNews news = voice.As<VoiceNews>();
  if (news.v.size() > Longest) return link.Complain("a voice that can't be");
  link.talksUntil = Now() + TakesPart;
  if (news.v.empty()) return;
  news.u = link.role;
  const auto packet = [&news] {
    const auto bytes = std::make_shared<Bytes>();
    Message("v", GameObject::Of(news)).WriteTo(*bytes);
    return bytes;
  };
  const auto spoken = packet();
  news.v.clear();
  const auto word = news.n % Seldom == 1 ? packet() : nullptr;
  for (const int mate : fight.MatesOf(link.role))
    if (const std::shared_ptr<FightLink> other = LinkOf(mate))
      if (const auto& told = other->talksUntil > Now() ? spoken : word) SendPacket(*other, told);
}

void FightServer::SendPacket(const FightLink& link, std::shared_ptr<const Bytes> packet) {
  if (!link.address) return;
  Through("fight:down", [this, packet, to = *link.address] {
    asio::error_code lost;  // as packets are
    packets.send_to(asio::buffer(*packet), to, 0, lost);
  });
}

void FightServer::TellNews(const ServedFight& fight, const FightNews& news) {
  const auto message = Object();
  message->Put("dt", GameObject::Of(news));
  Tell(fight.Audience(), "ObtainSomething", message);
}

void FightServer::TellTime(const ServedFight& fight) {
  TellNews(fight, {.crt = static_cast<float>(fight.SecondsLeft())});
}

void FightServer::Through(const char* way, std::function<void()> arrives) {
  const Rule* const rule = host.rules.Find(way);
  if (!rule) return arrives();
  // Milliseconds of delay, and more or less; percent that are lost, that come twice, that are overtaken.
  const auto numbers = Split(rule->argument, ",");
  const auto number = [&](size_t at) { return at < numbers.size() ? ToInt(numbers[at]) : 0; };
  const auto happens = [&](size_t at) { return static_cast<int>(random() % 100) < number(at); };
  if (happens(2)) return;
  const auto delay = [&] {
    const double jitter = number(1) * (static_cast<double>(random() % 2001) / 1000 - 1);
    return std::max(0.0, number(0) + jitter + (happens(4) ? 100 : 0)) / 1000;
  };
  if (happens(3)) host.After(delay(), arrives);
  host.After(delay(), std::move(arrives));
}

// Fights

ServedFight* FightServer::FightOf(int role) {
  for (const auto& [number, fight] : fights)
    if (fight->Has(role)) return fight.get();
  return nullptr;
}

const ServedFight* FightServer::LastFightOf(int role) const {
  const auto found = std::ranges::find_if(past, [role](const Past& one) { return one.fight->Has(role); });
  return found == past.end() ? nullptr : found->fight.get();
}

int FightServer::DriverOf(int room, int robot) const {
  const auto fight = fights.find(room);
  return fight == fights.end() ? 0 : fight->second->DriverOf(robot);
}

void FightServer::Begin(const Room& room) {
  for (const Seat& seat : room.seats) Leave(seat.gid);
  const Rule* const length = host.rules.Find("fight");
  fights[room.number] =
      std::make_unique<ServedFight>(room.number, room.style, room.owner, room.seats, length ? length->Number() : 0);
  desertedFor[room.number] = 0;
}

void FightServer::Leave(int role) {
  ServedFight* const fight = FightOf(role);
  if (!fight) return;
  fight->Remove(role);
  ShareRobots(*fight);
}

bool FightServer::Watch(int role, int room) {
  const auto fight = fights.find(room);
  if (fight == fights.end()) return false;
  Leave(role);
  fight->second->Watch(role);
  return true;
}

bool FightServer::Expects(int role) {
  const ServedFight* const fight = FightOf(role);
  return fight && !fight->IsWatchedBy(role);
}

void FightServer::SetAway(int role, bool away) {
  if (ServedFight* const fight = FightOf(role)) fight->SetOnline(role, LinkOf(role) && !away);
}

void FightServer::ShareRobots(ServedFight& fight) {
  if (!fight.ShareRobots()) return;
  TellNews(fight, {.robot = fight.Drivers(), .ow = fight.Decider()});
}

void FightServer::Lose(FightLink& link) {
  const auto known = links.find(link.session);
  if (known == links.end() || known->second.get() != &link) return;
  links.erase(known);
  byRole.erase(link.role);
  if (ServedFight* const fight = FightOf(link.role)) fight->SetOnline(link.role, false);
}

void FightServer::Tell(const std::vector<int>& roles, const std::string& command, const GameObject::Ptr& parameters,
                       int except) {
  const FightLink::Sent frame = FightLink::Written(Frame::Response, Message(command, parameters));
  for (const int role : roles)
    if (const std::shared_ptr<FightLink> link = role == except ? nullptr : LinkOf(role)) link->Send(frame);
}

std::shared_ptr<FightLink> FightServer::LinkOf(int role) const {
  const auto link = byRole.find(role);
  return link == byRole.end() ? nullptr : link->second;
}

// In their order, as TCP has them; what a packet would have lost comes later.
void FightServer::Relay(const ServedFight& fight, const GameObject::Ptr& message, int sender) {
  const Rule* const rule = host.rules.Find("fight:down");
  if (!rule) return Tell(fight.Audience(), "f", message, sender);
  const auto numbers = Split(rule->argument, ",");
  const bool lost = numbers.size() > 2 && static_cast<int>(random() % 100) < ToInt(numbers[2]);
  const double now = static_cast<double>(Now()) / 1000, arrives = now + (ToInt(numbers[0]) + (lost ? 250 : 0)) / 1000.0;
  lastRelay = std::max(lastRelay + 1e-4, arrives);
  host.After(lastRelay - now, [this, roles = fight.Audience(), message, sender] { Tell(roles, "f", message, sender); });
}

void FightServer::Tick() {
  constexpr auto pause = std::chrono::milliseconds(70);
  constexpr int TicksBetweenTimes = 70;  // the clock of a slow client falls behind
  constexpr int TicksBetweenShares = 7;
  ++ticks;
  std::vector<int> over;
  for (const auto& [number, fight] : fights) {
    fight->Step();
    int& deserted = desertedFor[number];
    deserted = fight->Deserted() ? deserted + 1 : 0;
    const double patience = fight->HasBegun() ? PatienceWithNobody : PatienceWithSlowMaps;
    if (fight->IsOver() || deserted * ServedFight::Tick > patience) over.push_back(number);
    if (!fight->HasBegun()) continue;
    if (ticks % TicksBetweenTimes == 0) TellTime(*fight);
    if (ticks % TicksBetweenShares == 0) ShareRobots(*fight);
    const GameObject message = Message("r", fight->Picture());
    const auto packet = std::make_shared<Bytes>();
    message.WriteTo(*packet);
    for (const int role : fight->Audience())
      if (const std::shared_ptr<FightLink> link = LinkOf(role)) SendPacket(*link, packet);
  }
  constexpr int TicksForLastInk = 145;  // the last shots land while the banner stands
  for (const int number : over) {
    const ServedFight& fight = *past.emplace_back(std::move(fights[number]), ticks + TicksForLastInk).fight;
    fights.erase(number);
    desertedFor.erase(number);
    host.game->rooms.FightIsOver(fight);
  }
  while (!past.empty() && past.front().until < ticks) past.pop_front();
  timer.expires_at(std::max(timer.expiry() + pause, std::chrono::steady_clock::now() - pause));
  timer.async_wait([this](const asio::error_code& fault) {
    if (!fault) Tick();
  });
}

}  // namespace host
