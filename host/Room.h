// A room and who sits in it.
#pragma once

#include <chrono>
#include <set>
#include <string>
#include <vector>

#include "engine/base/json.h"

namespace host {

struct Seat {
  int gid = 0, loc = 0;  // robots have negative ids
  bool ready = false;
  std::chrono::steady_clock::time_point reads{};  // until then he may read how the last fight ended
};
struct Room {
  int number = 0, owner = 0, style = 1, map = 201, kind = 1;
  int robots = 0;                          // so far
  bool fighting = false, running = false;  // the map loads, then it runs
  bool gathers = false;                    // before a battle royale, on the safe island
  bool served = false;                     // by the fight server
  bool matching = false;                   // looks for another side, as guilds' squads do
  bool called = false;                     // everybody was asked in, whatever the password
  // A team that looks for a match in the older way, and the room that becomes of it
  enum class Match { None, Team, Found } match = Match::None;
  std::set<int> loaded;
  std::string name, password;
  std::string built;  // a player's map, instead of one from the tables
  int otherMap = 0;   // that came into question for a found match; 0: none
  std::vector<Seat> seats;
  Json start;  // what its fight begins with, when that doesn't follow from the rest
  struct {
    int things = 0, zone = 0;  // its plans, of what lies about and of the zone
    int team = 1;              // fighters
  } royale;

  Seat* SeatOf(int gid);  // null when he sits elsewhere
  bool IsFree(int loc) const;
  int TeamOf(int loc) const { return (loc - 1) / royale.team + 1; }  // in a battle royale
  int FreeSeat() const;  // the first one of the smaller side; 0 when it is full
  int Places() const;
  int Most() const;    // people in it
  int People() const;  // robots left out
  bool IsLevel() const;
  bool IsOneSide() const;
  bool CanBeWatched() const;
};

// Kinds of rooms that lists show.
constexpr int Custom = 1, Squads = 5;
bool IsBrawl(int style);
// 0: there is none, so that nobody can fight like that.
int FirstMap(int style);
int AnyMap(int style);

}  // namespace host
