// Maps that players built and shared. They go by web, as they are too large for requests of the game.
#pragma once

#include <string>

namespace host {

class State;
struct Player;

struct MapAnswer {
  int status = 404;
  std::string body;
};
// The name of the first one for this kind of fight, or of the one with that id; empty when there is none.
std::string SharedMap(State& state, int style, int id = 0);

// Below "/ugc/": "NAME.txt" and "NAME.jpg" to GET, or to PUT for `player`, whom the request's session names. The first
// one who takes a name keeps it.
MapAnswer SharedMaps(State& state, const Player* player, const std::string& method, const std::string& address,
                     const std::string& body);

}  // namespace host
