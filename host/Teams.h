// Teams that look for a match together.
#pragma once

#include <map>
#include <vector>

#include "engine/base/json.h"

namespace host {

class Game;
class Link;

struct Team {
  int id = 0, owner = 0, mode = 11, kind = 2, state = 0;
  std::vector<int> members;
};

class Teams {
 public:
  explicit Teams(Game& game) : game(game) {}
  void Handle(Link& link, const Json& request);
  Team* Of(int role);

 private:
  void MatchFound(int team);

  Game& game;
  std::map<int, Team> teams;
  int next = 5;
};

}  // namespace host
