// "fights_bench [FIGHTS]": what one core of the fight server carries. Fifty fights of eight made-up clients, who run,
// shoot and paint as people do, over real connections on this machine. Prints what the server takes of a core.
#include <pthread.h>

#include <atomic>
#include <cstdio>
#include <ctime>
#include <thread>

#include "engine/base/text.h"
#include "fight/link/InFightMessages.h"
#include "fight/link/MightUpProtocol.h"
#include "fight/link/SharedInk.h"
#include "host/FightServer.h"
#include "host/Host.h"
#include "host/Room.h"

namespace {

using asio::ip::tcp;
using asio::ip::udp;

constexpr int Seconds = 20, PerFight = 8;
constexpr int RecordsASecond = 10, MessagesASecond = 12;  // a machine gun that fires all the time, and its ink

// Sent as the first byte of each body, before the object.
enum Kind : uint8_t { Login = 0, Request = 2, LoggedIn = 3 };

GameObject::Ptr Object() { return std::make_shared<GameObject>(); }

class Client {
 public:
  // Logs in and joins while waiting for each step, so the server must already be running. Read
  // comes last: started earlier, it could take the bytes that Answer waits for.
  Client(asio::io_context& loop, int port, const host::Player& player, const std::string& session, int seat, int room)
      : role(player.id), seat(seat), socket(loop) {
    socket.connect({asio::ip::address_v4::loopback(), static_cast<uint16_t>(port)});
    socket.set_option(tcp::no_delay(true));
    Send(Login, Object()->Put("user", std::to_string(role)).Put("password", session));
    // The server's number for this session leads each packet, as the datagrams of a whole fight
    // share one socket.
    number = Answer()->GetInt("session");
    const auto join = Object();
    join->Put("grid", room).Put("gid", role).Put("sc", std::string("1"));
    Ask("JoinServer", join);
    Read();
  }

  Bytes Packet() {
    MightUpProtocol record;
    // Goes up by one with each packet, ten times a second, so clock * 100 below is the time in
    // milliseconds. Twenty seconds bring it to 200, well within 16 bits.
    record.UpClientClock = ++clock;
    // Seats count from 1, the array from 0.
    record.PlayerAndRobotsAtLoc[static_cast<size_t>(seat - 1)] = {
        .Pos = Vec3(clock * 0.1f, 0, 3), .MoveAngle = 40, .AddMoScore = 1};
    const auto told = Object();
    told->Put("u", role).Put("mdfw", record.ToRightAlignByteArray()).Put("t", clock * 100);
    ByteWriter packet;
    packet.I32(number);
    GameObject message;
    message.Put("c", std::string("mdfw")).Put("p", told);
    message.WriteTo(packet.bytes);
    return packet.bytes;
  }

  void Shoot() {
    SkillMessage shot;
    shot.SkillID = 1001;
    shot.StartPos = {1, 2, 3};
    shot.EndPos = {14, 2, 3};
    shot.SkillMsgIdx = 7;
    InkMessage ink;
    ink.stamps.assign(6, {.indexX = 400, .indexY = 300, .textureIndexInList = 1, .round = 9});
    ByteWriter packet;
    packet.I32(role);
    // The number of messages that follow, each with its own length in front. It must match the
    // list in the loop below.
    packet.I16(2);
    // The casts give both pointers one type, which a braced list in a loop needs.
    for (const BaseMessage* const message : {static_cast<BaseMessage*>(&shot), static_cast<BaseMessage*>(&ink)}) {
      const Bytes bytes = InFightMessages::WriteCmd(*message);
      packet.I16(static_cast<int16_t>(bytes.size()));
      packet.Raw(bytes);
    }
    const auto told = Object();
    told->Put("m", packet.bytes).Put("t", clock * 100).Put("stays", true);
    Ask("d", told);
  }

 private:
  void Ask(const std::string& command, const GameObject::Ptr& parameters) {
    Send(Request, Object()->Put("c", command).Put("p", parameters));
  }
  void Send(Kind kind, const GameObject& object) {
    ByteWriter body, frame;
    body.U8(kind);
    object.WriteTo(body.bytes);
    // The length covers the kind and the object but not its own four bytes: a body of 50 bytes
    // makes a frame of 54.
    frame.I32(static_cast<int32_t>(body.bytes.size()));
    frame.Raw(body.bytes);
    asio::write(socket, asio::buffer(frame.bytes));
  }
  GameObject::Ptr Answer() {
    Bytes length(4);
    asio::read(socket, asio::buffer(length));
    Bytes body(ByteReader(length).U32());
    asio::read(socket, asio::buffer(body));
    // The first byte is the kind, so the object begins at the second.
    return GameObject::ReadFrom(std::span(body).subspan(1));
  }
  void Read() {
    // Each finished read starts the next one, until a fault ends the chain. The handler runs
    // inside loop.poll and holds this, so a client must not move in memory; main keeps each behind
    // a unique_ptr. The bytes are counted and not looked at, so one buffer will do.
    socket.async_read_some(asio::buffer(buffer), [this](const asio::error_code& fault, size_t size) {
      received += size;
      if (!fault) Read();
    });
  }

  const int role, seat;
  int number = 0;
  int16_t clock = 0;
  tcp::socket socket;
  std::array<uint8_t, 16384> buffer;

 public:
  // One sum for all clients. It needs no lock, since all of them live on the main thread.
  static inline size_t received = 0;
};

double SecondsOf(clockid_t clock) {
  timespec time;
  clock_gettime(clock, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

}  // namespace

int main(int argc, char** argv) {
  const int fights = argc > 1 ? ToInt(argv[1]) : 50;
  // Two loops, so that the server's work runs on a thread of its own and the clients' work doesn't
  // count as the server's.
  asio::io_context servers, loop;
  // With port 0 the system picks free ports; the clients read the real one from host.fights->port.
  host::Host host(servers, {.httpPort = 0, .logicPort = 0, .tables = SHIPPED_FOLDER});
  std::vector<std::pair<host::Player*, std::string>> players;
  for (int i = 0; i < fights * PerFight; ++i) {
    host::Player& player = host.state.Register(Format("made-up {}", i));
    players.emplace_back(&player, host.state.NewSession(player));
  }
  // Players and rooms are made before the server thread starts, so nothing else touches the host's
  // state meanwhile.
  for (int fight = 0; fight < fights; ++fight) {
    host::Room room{.number = fight + 1, .owner = players[static_cast<size_t>(fight * PerFight)].first->id};
    for (int seat = 1; seat <= PerFight; ++seat)
      room.seats.push_back({players[static_cast<size_t>(fight * PerFight + seat - 1)].first->id, seat});
    host.fights->Begin(room);
  }
  std::thread server([&] { servers.run(); });
  clockid_t serverTime;
  // A clock that counts just the processor time of the server thread. It has to be read while that
  // thread lives.
  pthread_getcpuclockid(server.native_handle(), &serverTime);

  std::vector<std::unique_ptr<Client>> clients;
  // Player 13 gets seat 13 % 8 + 1 = 6 in room 13 / 8 + 1 = 2, just as the rooms above were
  // filled; the two must agree.
  for (size_t i = 0; i < players.size(); ++i)
    clients.push_back(std::make_unique<Client>(loop, host.fights->port, *players[i].first, players[i].second,
                                               static_cast<int>(i % PerFight) + 1, static_cast<int>(i / PerFight) + 1));
  std::vector<udp::socket> packets;  // one for each fight: a single one would lose what comes at once
  for (int fight = 0; fight < fights; ++fight)
    packets.emplace_back(loop, udp::endpoint(asio::ip::address_v4::loopback(), 0)).non_blocking(true);
  const udp::endpoint to(asio::ip::address_v4::loopback(), static_cast<uint16_t>(host.fights->port));
  size_t pictures = 0;
  std::array<uint8_t, 4096> buffer;

  // Read after everybody has joined, so that logging in doesn't count.
  const double before = SecondsOf(serverTime), start = SecondsOf(CLOCK_MONOTONIC);
  // 20 * 10 * 12 = 2400 steps, 120 a second. Both rates divide 120: a packet on every 12th step
  // makes 10 a second, and a shot on every 10th makes 12.
  const size_t steps = static_cast<size_t>(Seconds) * RecordsASecond * MessagesASecond;
  for (size_t step = 0; step < steps; ++step) {  // everybody has a moment of his own
    for (size_t i = 0; i < clients.size(); ++i) {
      // Adding i shifts each client by a step: client 0 sends at steps 0 and 12, client 1 at 11
      // and 23. So the load comes evenly, not in bursts.
      if ((step + i) % MessagesASecond == 0) packets[i / PerFight].send_to(asio::buffer(clients[i]->Packet()), to);
      if ((step + i) % RecordsASecond == 0) clients[i]->Shoot();
    }
    // Handles what has arrived and returns without waiting, so the steps keep their time.
    loop.poll();
    // Emptied in every step; the sockets don't block, so receive fails with an error once nothing
    // is left.
    for (udp::socket& socket : packets) {
      asio::error_code none;
      while (socket.receive(asio::buffer(buffer), 0, none) > 0 && !none) ++pictures;
    }
    // Reckoned from the start and not from the step before, so delays don't add up: after a late
    // step the next ones run without sleep until they have caught up.
    const double due = start + static_cast<double>(step + 1) * Seconds / static_cast<double>(steps);
    const double early = due - SecondsOf(CLOCK_MONOTONIC);
    if (early > 0) std::this_thread::sleep_for(std::chrono::duration<double>(early));
  }
  const double took = SecondsOf(CLOCK_MONOTONIC) - start, used = SecondsOf(serverTime) - before;
  // 9 seconds of processor time in 20 seconds are 45 % of a core. The time really taken is printed
  // beside the planned one, because a machine that can't keep up takes longer and sends less per
  // second.
  std::printf("%d fights of eight: %.0f %% of a core; %.0f pictures a second, %.1f MB/s relayed, %.1f s for %d\n",
              fights, 100 * used / took, static_cast<double>(pictures) / took,
              static_cast<double>(Client::received) / took / 1e6, took, Seconds);
  // run returns after stop, and the thread must be joined before the host and its loop are
  // destroyed.
  servers.stop();
  server.join();
}
