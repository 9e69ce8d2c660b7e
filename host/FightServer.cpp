/*
 * Runs the fights on the host's event loop. Packets from clients come in through TakePacket, which
 * finds the link by its session and hands the records to the fight of that role. Tick steps the
 * fights, sends each running one's picture by UDP and retires those that are over or deserted.
 * News and relayed messages go by TCP through Tell instead. The maps links, byRole and fights tie
 * a connection, a role and a room together, and a fight that has ended stays in "past" for a
 * while.
 */
#include "host/FightServer.h"

#include <fcntl.h>

#include "data/CharacterService.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "fight/link/FightProtocol.h"
#include "host/FightLink.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Royale.h"
#include "host/RoyaleFight.h"
#include "host/Subject.h"

namespace host {

using asio::ip::tcp;
using asio::ip::udp;

// The timer begins at the present moment because Tick reckons the next tick from its expiry.
FightServer::FightServer(Host& host, int wanted)
    : host(host),
      acceptor(host.loop),
      packets(host.loop),
      timer(host.loop, std::chrono::steady_clock::now()),
      nextWrite(host.loop) {
  port = host.Take("fight", wanted, [this](int at) { return Listen(at); });
  // A full send buffer then loses a packet instead of holding up the whole loop.
  packets.non_blocking(true);
  Accept();
  ReadPackets();
  Tick();
}

FightServer::~FightServer() = default;

// TCP and UDP on one port.
int FightServer::Listen(int wanted) {
  acceptor = tcp::acceptor(host.loop, host.Here(wanted));
  // With a wanted port of 0 the system picks one, so the real number has to be read back before
  // UDP can be bound to the same.
  const tcp::endpoint here = acceptor.local_endpoint();
  packets = udp::socket(host.loop, {here.address(), here.port()});
  // A program started from this process would otherwise inherit the sockets and keep the port
  // taken.
  for (const int socket : {acceptor.native_handle(), packets.native_handle()}) fcntl(socket, F_SETFD, FD_CLOEXEC);
  return here.port();
}

std::string FightServer::Address() const { return Format("{}:{}:fight:1", host.machine, port); }

void FightServer::Accept() {
  acceptor.async_accept([this](const asio::error_code& fault, tcp::socket socket) {
    // Aborted means that the acceptor is closing, so nothing is accepted anew.
    if (fault == asio::error::operation_aborted) return;
    if (!fault) {
      socket.set_option(tcp::no_delay(true));
      // This pointer is dropped at once: the link lives on only through what holds it after
      // Start().
      std::make_shared<FightLink>(*this, std::move(socket))->Start();
    }
    // After a failure an immediate retry would likely fail again and keep the loop spinning, hence
    // the pause.
    if (!fault) return Accept();
    constexpr double Pause = 0.5;  // there was no room for one more
    host.After(Pause, [this] { Accept(); });
  });
}

// Packets

void FightServer::ReadPackets() {
  // buffer and sender are shared by all reads. The packet and its origin are copied before the
  // next read begins, since Through may deliver them much later.
  packets.async_receive_from(asio::buffer(buffer), sender, [this](const asio::error_code& fault, size_t size) {
    if (fault == asio::error::operation_aborted) return;
    if (!fault)
      Through("fight:up", [this, packet = Bytes(buffer.begin(), buffer.begin() + static_cast<ptrdiff_t>(size)),
                           from = sender] { TakePacket(packet, from); });
    ReadPackets();
  });
}

// A packet is the session number in four bytes, then one object. Unknown sessions are dropped
// without an answer.
void FightServer::TakePacket(const Bytes& packet, const Endpoint& from) {
  ByteReader reader(packet);
  const auto found = links.find(reader.I32());
  if (found == links.end()) return;
  const std::shared_ptr<FightLink> link = found->second;
  const GameObject::Ptr object = GameObject::ReadFrom(reader.Raw(reader.Left()));
  if (!link->MaySend()) return;
  if (!object) return link->Complain("a packet that is no object");
  // The newest address always replaces the old one, so a client whose address changes keeps
  // getting pictures. Only the first packet is answered with the Udp frame.
  if (!std::exchange(link->address, from)) {
    GameObject up;
    link->Send(FightLink::Frame::Udp, up.Put("ok", true));
  }
  ServedFight* const fight = FightOf(link->role);
  if (fight && object->GetText("c") == "v") return PassVoice(*fight, *link, *object->GetObject("p"));
  const std::string command = object->GetText("c");
  if (!fight || command != MightUpProtocol::Make(fight->Style())->Command()) return;
  const GameObject::Ptr told = object->GetObject("p");
  // Read before the records are taken, so that a fight that starts with them has its time told at
  // once and not only at a later tick.
  const bool began = fight->HasBegun();
  constexpr size_t MostBefore = 60;
  std::vector<GameObject::Ptr> records = host.plain ? std::vector<GameObject::Ptr>() : told->GetObjects("before");
  // The new record goes behind the older ones that came with it, so the fight takes them in that
  // order. With 70 older ones there are 71, and the first 11 are skipped.
  records.push_back(told);
  for (const GameObject::Ptr& one : std::span(records).last(std::min(records.size(), MostBefore))) {
    const std::unique_ptr<MightUpProtocol> record = one ? fight->Read(one->GetBytes(command)) : nullptr;
    // A bad record ends the packet, but those before it have already been taken.
    if (!record) return link->Complain("a record that can't be read");
    fight->Take(link->role, *record, host.plain ? ClientNews() : one->As<ClientNews>());
  }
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
  // An empty voice only renews his part in the talk.
  if (news.v.empty()) return;
  // The role comes from the link, whatever the client wrote there.
  news.u = link.role;
  const auto packet = [&news] {
    const auto bytes = std::make_shared<Bytes>();
    FightLink::Message("v", GameObject::Of(news)).WriteTo(*bytes);
    return bytes;
  };
  const auto spoken = packet();
  // The lambda sees news by reference, so the second call writes the same packet without the
  // sound. With Seldom at 32, the packets numbered 1, 33 and 65 give such a word; for the others
  // it is null and the mate gets nothing.
  news.v.clear();
  const auto word = news.n % Seldom == 1 ? packet() : nullptr;
  for (const int mate : fight.MatesOf(link.role))
    if (const std::shared_ptr<FightLink> other = LinkOf(mate))
      if (const auto& told = other->talksUntil > Now() ? spoken : word) SendPacket(*other, told);
}

void FightServer::SendPacket(const FightLink& link, std::shared_ptr<const Bytes> packet) {
  // Until his first packet has come, there is no address to send to.
  if (!link.address) return;
  Through("fight:down", [this, packet, to = *link.address] {
    asio::error_code lost;  // as packets are
    packets.send_to(asio::buffer(*packet), to, 0, lost);
  });
}

// A write costs more than what is in it.
void FightServer::WriteSoon(std::shared_ptr<FightLink> link) {
  constexpr auto Pause = std::chrono::milliseconds(25);
  gathering.push_back(std::move(link));
  if (gathering.size() > 1) return;
  nextWrite.expires_after(Pause);
  nextWrite.async_wait([this](const asio::error_code& fault) {
    if (fault) return;
    // The list is emptied before the writes, so a link that gathers again during them starts a new
    // round.
    for (const std::shared_ptr<FightLink>& one : std::exchange(gathering, {})) one->WriteGathered();
  });
}

void FightServer::TellNews(const ServedFight& fight, const FightNews& news) {
  const auto message = std::make_shared<GameObject>();
  message->Put("dt", GameObject::Of(news));
  Tell(fight.Audience(), "ObtainSomething", message);
}

void FightServer::TellTime(const ServedFight& fight) {
  TellNews(fight, {.crt = static_cast<float>(fight.SecondsLeft())});
}

// Without a rule the packet arrives within this very call. With "80,20,5,2,10" it takes 60 to 100
// milliseconds, one in ten takes 100 more, 5 percent are lost and 2 percent come twice. Numbers
// that are left out count as 0.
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
  // Each copy draws its own delay, so the two can arrive apart.
  if (happens(3)) host.After(delay(), arrives);
  host.After(delay(), std::move(arrives));
}

// Fights

ServedFight* FightServer::FightOf(int role) {
  for (const auto& [number, fight] : fights)
    if (fight->Has(role)) return fight.get();
  return nullptr;
}

// Serves what arrives late, after Tick has moved the fight to "past".
const ServedFight* FightServer::LastFightOf(int role) const {
  const auto found = std::ranges::find_if(past, [role](const Past& one) { return one.fight->Has(role); });
  return found == past.end() ? nullptr : found->fight.get();
}

int FightServer::DriverOf(int room, int robot) const {
  const auto fight = fights.find(room);
  return fight == fights.end() ? 0 : fight->second->DriverOf(robot);
}

void FightServer::Begin(const Room& room) {
  for (const Seat& seat : room.seats) {
    // This has to come before the new fight is stored, or FightOf could find the new one and take
    // him out of it.
    Leave(seat.gid);
    if (const std::shared_ptr<FightLink> before = LinkOf(seat.gid)) before->Close();  // it still tells of that fight
  }
  const Rule* const length = host.rules.Find("fight");
  const double seconds = length ? length->Number() : 0;
  if (room.gathers)
    fights[room.number] = std::make_unique<IslandFight>(room.number, room.style, room.owner, room.seats);
  else if (room.style == RoyaleStyle)
    fights[room.number] = std::make_unique<RoyaleFight>(room, seconds);
  else
    fights[room.number] = std::make_unique<ServedFight>(room.number, room.style, room.owner, room.seats, seconds);
  // Ticks counted for an earlier fight in this room must not count against the new one.
  desertedFor[room.number] = 0;
  Equip(*fights[room.number], room);
}

void FightServer::Equip(ServedFight& fight, const Room& room) {
  GameCache::RoomInfo->SetMFightStyle(static_cast<FightStyle>(room.style));  // whose rules count for everybody
  // The equipment is taken from the room's text and matched to the fighters by "loc". Empty parts
  // of the rune list are skipped: "3,,7" gives 3 and 7.
  const Json told = host.game->rooms.Text(room, 0);
  for (const Json& seat : told["users"]) {
    RoomUserInfo worn;
    worn.SetInfo(seat["info"].String(), seat["equipIds"].String());
    const std::string chips = seat["runeTp"].String();
    for (const std::string_view attribute : Split(chips, ","))
      if (!attribute.empty()) worn.runeTpList.push_back(ToInt(attribute));
    worn.talents = CharacterService::ReadTalents(seat["innate"].String());
    fight.Equip(seat["loc"].Int(), worn);
  }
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
  // Only after the room is found, so a failed request leaves him in the fight that he has.
  Leave(role);
  fight->second->Watch(role);
  return true;
}

void FightServer::Pass(int role) {
  if (ServedFight* const fight = FightOf(role)) fight->Pass(role);
}

static const Answer passed("FubenSettlement", [](Game& game, Link& link, const Json&) {
  game.host.fights->Pass(link.player->id);
  link.Done();
});

bool FightServer::Expects(int role) {
  const ServedFight* const fight = FightOf(role);
  return fight && !fight->IsWatchedBy(role);
}

void FightServer::SetAway(int role, bool away) {
  // Being awake isn't enough: without a link he stays offline.
  if (ServedFight* const fight = FightOf(role)) fight->SetOnline(role, LinkOf(role) && !away);
}

// Nothing is told unless the fight reports a new sharing, so this can be called often.
void FightServer::ShareRobots(ServedFight& fight) {
  if (!fight.ShareRobots()) return;
  FightNews news{.robot = fight.Drivers()};
  if (!host.plain) news.ow = fight.Decider();
  TellNews(fight, news);
}

// The caller must hold the link, as both maps let go of it here and its role is still read
// afterwards.
void FightServer::Lose(FightLink& link) {
  const auto known = links.find(link.session);
  // A newer link may have taken over the session. The end of the old one must not remove it.
  if (known == links.end() || known->second.get() != &link) return;
  links.erase(known);
  byRole.erase(link.role);
  if (ServedFight* const fight = FightOf(link.role)) fight->SetOnline(link.role, false);
}

void FightServer::Tell(const std::vector<int>& roles, const std::string& command, const GameObject::Ptr& parameters,
                       int except) {
  // The frame is written once and shared by all who get it.
  const FightLink::Sent frame = FightLink::Written(FightLink::Frame::Response, FightLink::Message(command, parameters));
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
  if (!rule) return Tell(fight.Audience(), Command::DataForwardCMD, message, sender);
  const auto numbers = Split(rule->argument, ",");
  const bool lost = numbers.size() > 2 && static_cast<int>(random() % 100) < ToInt(numbers[2]);
  // TCP loses nothing, so a loss becomes 250 milliseconds more. With a delay of 100, a lost
  // message sent at 10.000 seconds arrives at 10.350; one sent at 10.050 would arrive at 10.150,
  // but the next line moves it to 10.3501, behind the first.
  const double now = static_cast<double>(Now()) / 1000, arrives = now + (ToInt(numbers[0]) + (lost ? 250 : 0)) / 1000.0;
  lastRelay = std::max(lastRelay + 1e-4, arrives);
  host.After(lastRelay - now, [this, roles = fight.Audience(), message, sender] {
    Tell(roles, Command::DataForwardCMD, message, sender);
  });
}

void FightServer::Tick() {
  constexpr auto pause = std::chrono::microseconds(static_cast<int>(ServedFight::Tick * 1e6));
  constexpr int TicksBetweenTimes = 70;  // the clock of a slow client falls behind
  constexpr int TicksBetweenShares = 7;
  constexpr double PatienceWithNobody = 30, PatienceWithSlowMaps = 600;  // seconds
  ++ticks;
  // Numbers are collected first, as erasing from the map within the loop would break the
  // iteration.
  std::vector<int> over;
  for (const auto& [number, fight] : fights) {
    fight->Step();
    int& deserted = desertedFor[number];
    // Counts ticks in a row: one tick with somebody there starts it again from 0.
    deserted = fight->Deserted() ? deserted + 1 : 0;
    const double patience = fight->HasBegun() ? PatienceWithNobody : PatienceWithSlowMaps;
    if (fight->IsOver() || deserted * ServedFight::Tick > patience) over.push_back(number);
    // Before it begins, a fight is stepped and may be given up, but no picture goes out.
    if (!fight->HasBegun()) continue;
    if (ticks % TicksBetweenTimes == 0) TellTime(*fight);
    if (ticks % TicksBetweenShares == 0) ShareRobots(*fight);
    const GameObject message = FightLink::Message(Command::DataForwardFreqCMD, fight->Picture(host.plain));
    const auto packet = std::make_shared<Bytes>();
    message.WriteTo(*packet);
    for (const int role : fight->Audience())
      if (const std::shared_ptr<FightLink> link = LinkOf(role)) SendPacket(*link, packet);
  }
  constexpr int TicksForLastInk = 145;  // the last shots land while the banner stands
  for (const int number : over) {
    // References into a deque outlive additions at its end, so this one stays good while the room
    // settles the fight.
    const ServedFight& fight = *past.emplace_back(std::move(fights[number]), ticks + TicksForLastInk).fight;
    // Erased before the room is told, so FightOf no longer finds the ended fight while the room
    // deals with it.
    fights.erase(number);
    desertedFor.erase(number);
    host.game->rooms.FightIsOver(fight);
  }
  while (!past.empty() && past.front().until < ticks) past.pop_front();
  // Reckoned from the last due time, not from now, so that delays don't add up. With a pause of 66
  // milliseconds, a tick due at 1000 that runs at 1005 is followed by one at 1066. After a long
  // stall the missed ticks are dropped, except for about one.
  timer.expires_at(std::max(timer.expiry() + pause, std::chrono::steady_clock::now() - pause));
  timer.async_wait([this](const asio::error_code& fault) {
    if (!fault) Tick();
  });
}

}  // namespace host
