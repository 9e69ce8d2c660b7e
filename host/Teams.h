// Teams that look for a match together, and invitations to them and to rooms. Neighbours fill them up: they sit there
// with negative numbers, as robots do.
#pragma once

#include <deque>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/base/json.h"

namespace host {

class Game;
class Link;

struct Team {
  int id = 0, owner = 0, mode = 11, kind = 2, state = 0;
  std::vector<int> members;
  std::set<int> ready;
  std::string name, password;
  std::map<int, std::string> places;  // where who stands in the team's lobby
  bool IsRanked() const;
  std::map<int, int64_t> busy;  // until when a gesture may take him: Unix milliseconds
};

class Teams {
 public:
  explicit Teams(Game& game) : game(game) {}
  void Handle(Link& link, const Json& request);
  Team* Of(int role);
  void Tell(const Team& team, int command, const Json& push, int butNot = 0);
  Json Text(const Team& team, int tp) const;
  void TellMember(int role);             // how he is now
  void TellWhole(Link& link);            // his team, or that he is in none
  enum Way { Leaves, Moves, Vanishes };  // who moves into another team doesn't hear that he left; who vanishes can't
  void Leave(int role, Way way = Leaves);
  void Unite(const std::vector<int>& people, int mode);  // all of them ready, the first one its owner

  // Whoever is invited to a room (its number) or a team (the negative one) needs no password there.
  bool IsInvited(int guest, int place) const { return invited.contains({guest, place}); }

 private:
  void Create(Link& link, const Json& request);
  void Join(Link& link, int team, const std::string& password);
  void FastJoin(Link& link);
  void Start(Link& link, Team& team);
  void Edit(Link& link, Team& team, const Json& request);
  void Invite(Link& link, Team* team, int guest);
  bool MayAsk(int stranger, int guest);
  void NeighbourComes(int team);
  void Stroll(int team, int neighbour);
  void MatchFound(int team);
  std::vector<Team*> Others(Team& team);
  Json MemberText(const Team& team, int member) const;

  Game& game;
  std::map<int, Team> teams;
  std::set<std::pair<int, int>> invited;
  std::map<int, std::deque<int64_t>> asked;  // when strangers invited him lately: Unix milliseconds
  int next = 5;
};

}  // namespace host
