// The fight server: takes in those whom the logic server sends, and tells everybody in a fight the same picture 15
// times a second. TCP and UDP on one port. What a bad network does, the rules "fight:up" and "fight:down" do to
// packets.
#pragma once

#include <deque>
#include <random>

#include "host/Host.h"
#include "host/ServedFight.h"

struct FightNews;

namespace host {

struct Room;
class FightLink;

class FightServer {
 public:
  FightServer(Host& host, int port);  // 0: any free one
  ~FightServer();
  int port;
  std::string Address() const;  // as a room's fight names it

  void Begin(const Room& room);
  void Leave(int role);                     // his seat stays, and nobody runs it
  void SetAway(int role, bool away);        // his client sleeps: others run the robots
  bool Watch(int role, int room);           // he looks on; false: that fight doesn't run here
  void Pass(int role);                      // his client says that their level is passed
  bool Expects(int role);                   // he is in a fight, whether his client is there or not
  int DriverOf(int room, int robot) const;  // the role whose client runs it; 0: no such fight

 private:
  friend class FightLink;
  using Endpoint = asio::ip::udp::endpoint;
  int Listen(int port);
  void Accept();
  void ReadPackets();
  void PassVoice(const ServedFight& fight, FightLink& link, const GameObject& voice);
  void SendPacket(const FightLink& link, std::shared_ptr<const Bytes> packet);
  void TakePacket(const Bytes& packet, const Endpoint& from);
  void WriteSoon(std::shared_ptr<FightLink> link);  // what gathers until then
  void Tick();
  void Equip(ServedFight& fight, const Room& room);
  void TellNews(const ServedFight& fight, const FightNews& news);
  void TellTime(const ServedFight& fight);
  void Tell(const std::vector<int>& roles, const std::string& command, const GameObject::Ptr& parameters,
            int except = 0);
  void Relay(const ServedFight& fight, const GameObject::Ptr& message, int sender);
  void ShareRobots(ServedFight& fight);  // and tells everybody
  void Lose(FightLink& link);
  ServedFight* FightOf(int role);
  const ServedFight* LastFightOf(int role) const;  // that has just ended

  // Lets it happen now, later, twice or never.
  void Through(const char* way, std::function<void()> arrives);

  Host& host;
  asio::ip::tcp::acceptor acceptor;
  asio::ip::udp::socket packets;
  asio::steady_timer timer, nextWrite;
  std::vector<std::shared_ptr<FightLink>> gathering;
  Endpoint sender;
  std::array<uint8_t, 65536> buffer;
  std::shared_ptr<FightLink> LinkOf(int role) const;
  std::map<int, std::shared_ptr<FightLink>> links, byRole;  // by session; one for each role
  std::map<int, std::unique_ptr<ServedFight>> fights;       // by room
  std::map<int, int> desertedFor;                           // ticks, by room
  struct Past {
    std::unique_ptr<ServedFight> fight;
    int until;  // this tick, its last ink may still arrive
  };
  std::deque<Past> past;
  double lastRelay = 0;
  int ticks = 0;
  std::mt19937 random{std::random_device()()};
};

}  // namespace host
