// Rooms of all kinds, from their making to the fight and back.
#pragma once

#include <map>
#include <vector>

#include "host/Purse.h"
#include "host/Room.h"

namespace host {

class Game;
class Link;
class ServedFight;
struct Begun;

class Rooms {
 public:
  explicit Rooms(Game& game) : game(game) {}
  void Handle(Link& link, const Json& request);
  void Result(Link& link, const Json& request);  // what a client tells of a fight that ran on it
  void Watch(Link& link, int number);            // the fight of a room in which he doesn't sit

  Room& Make(Room room);  // gets a number
  Room* Of(int role);
  Room* Find(int number);  // null once it is gone
  bool Expects(int role);  // a fight does, or the island before it
  void Kick(int role);     // out of the room; the player knows
  void Leave(Room& room, int role);
  void StartFight(Room& room);
  std::vector<Room*> Rivals(const Room& team);  // other teams that want the same kind of match
  // Before the fight of a found match its members see each other, choose chips, and look at two maps.
  void Gather(Room& room);
  Json StartText(const Room& room) const;
  void FightIsOver(const ServedFight& fight);
  void ToRoom(const Room& room, const Json& push);
  void Refresh(int role);  // all in his room see what he has changed
  Json Text(const Room& room, int tp) const;
  Json SeatText(const Seat& seat, int robotsLevel = 1) const;
  static void AddRobot(Room& room);
  static void AddRobot(Room& room, int loc);
  void TakeSeat(int room, int neighbour);  // when there is one, in place of a robot if need be

 private:
  bool Pays(const Player& player, const Begun& begun, int fight);
  void SeatAnew(Room& room);
  void HandleOutside(Link& link, int tp);  // he is in no room
  void Create(Link& link, const Json& request);
  void SendAway(Link& link, Room& room, int target);
  void ChangePlace(Room& room, Seat& seat, int loc);
  void ChangeSide(Room& room, Seat& seat);
  void AddRobots(Link& link, Room& room);
  void ReadyRobots(Room& room);
  void List(Link& link, const Json& request) const;
  void Enter(Link& link, const Json& request, bool any);
  void Set(Link& link, Room& room, const Json& request);
  void Match(Room& squad);
  void HasLoaded(Room& room, int role);
  void RunFight(Room& room);
  void Free(int room);  // for the next fight

  Game& game;
  std::map<int, Room> rooms;
  int next = 12;
};

}  // namespace host
