// The game behind the logic server: one function for each command.
#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "host/Link.h"

class ServedFight;

struct Seat {
  int gid = 0, loc = 0;  // robots have negative ids
  bool ready = false;
};
struct Room {
  int number = 0, owner = 0, style = 1, map = 201, kind = 1;
  int robots = 0;                          // so far
  bool fighting = false, running = false;  // the map loads, then it runs
  bool served = false;                     // by the fight server
  std::set<int> loaded;
  std::string name, password;
  std::vector<Seat> seats;
};
struct Team {
  int id = 0, owner = 0, mode = 11, kind = 2, state = 0;
  std::vector<int> members;
};

class Game {
 public:
  explicit Game(Host& host) : host(host) {}
  void Handle(Link& link, int command, const Json& request);
  void Kick(int role);  // out of the room; the player knows
  void FightIsOver(const ServedFight& fight);

 private:
  void Login(Link& link, const Json& request);
  void LoginAgain(Link& link);
  void Ping(Link& link);
  void Items(Link& link, const Json& request);
  void Mail(Link& link, const Json& request);
  void User(Link& link, const Json& request);
  void Result(Link& link, const Json& request);
  void Rooms(Link& link, const Json& request);
  void Teams(Link& link, const Json& request);
  void Friends(Link& link, const Json& request);

  void KeepOnly(const Link& link);  // one client for each player: the newer one stays
  void PushState(Link& link);
  Room* RoomOf(int role);
  Team* TeamOf(int role);
  void Leave(Room& room, int role);
  static void AddRobot(Room& room);
  void ChangeSide(Room& room, Seat& seat);
  Json SeatText(const Seat& seat) const;
  Json RoomText(const Room& room, int tp) const;
  void ToRoom(const Room& room, const Json& push);
  void StartFight(Room& room);
  Json StartText(const Room& room) const;
  void HasLoaded(Room& room, int role);
  void RunFight(Room& room);
  void Pay(Player& player, int left, int right, bool won, const std::string& figures, const std::vector<double>& when);
  void Free(int room);  // for the next fight
  void MatchFound(int teamId);

  Host& host;
  std::map<int, Room> rooms;
  std::map<int, Team> teams;
  int nextRoom = 12, nextTeam = 5;
};
