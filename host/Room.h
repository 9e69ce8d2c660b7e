// A room and who sits in it.
#pragma once

#include <set>
#include <string>
#include <vector>

namespace host {

struct Seat {
  int gid = 0, loc = 0;  // robots have negative ids
  bool ready = false;
};
struct Room {
  int number = 0, owner = 0, style = 1, map = 201, kind = 1;
  int robots = 0;                          // so far
  bool fighting = false, running = false;  // the map loads, then it runs
  bool served = false;                     // by the fight server
  bool matching = false;                   // a guild's squad looks for another one
  std::set<int> loaded;
  std::string name, password;
  std::vector<Seat> seats;

  Seat* SeatOf(int gid);  // null when he sits elsewhere
};

}  // namespace host
