// How a subject joins the logic server: a file of its own says, by objects of these kinds at its top, what it answers
// and what it adds to the way of others.
//
//   const Answer buy(7, 2, [](Game& game, Link& link, const Json& request) { ... });
//   const NewRole hammers([](Player& player) { player.items[70002] = {3}; });
//
// A handler that throws refuses its request, so whoever changes a player needs no clean-up: State::Save throws before
// anybody was told.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/json.h"

namespace host {

class Game;
class Link;
class Purse;
struct Player;

// Requests of a command; with `tp` only those of one operation, and the others go to the command's general answer. Who
// has neither is refused.
class Answer {
 public:
  using Call = void (*)(Game& game, Link& link, const Json& request);
  Answer(int command, Call call);
  Answer(int command, int tp, Call call);
  // By name: requests of command 70, which carry {"tp":NAME,"param":{...}}; the handler gets "param".
  Answer(std::string_view name, Call call);
  static Call For(int command, const std::string& tp);  // null: nobody answers
};

// What happens at certain times, in no certain order.
template <class... Args>
class Occasion {
 public:
  using Call = void (*)(Args...);
  explicit Occasion(Call call) { All().push_back(call); }
  static void Tell(Args... args) {
    for (const Call call : All()) call(args...);
  }

 private:
  static auto& All() {
    static std::vector<Call> calls;
    return calls;
  }
};

// What a new role has.
using NewRole = Occasion<Player&>;
// Adds to the login reply. The game's own rules read the same, so it must be quick and change nothing. Most subjects
// don't need it: what lies in Player::records is in the reply by itself.
using LoginPart = Occasion<Game&, const Player&, Json&>;
// Adds to a player's seat in a room, for him and all others there.
using SeatPart = Occasion<const Player&, Json&>;
// Somebody has logged in, and has the reply: what else he is told.
using AtLogin = Occasion<Game&, Link&>;
// The player's first moment of a new day, before its login reply; `days` since the last one. Today's counters are gone.
using NewDay = Occasion<Purse&, int>;

// Somebody has come, or his link is lost: what others see of him.
using Presence = Occasion<Game&, int>;

// For what begins at an hour of its own, also for those who are there.
using EachMinute = Occasion<Game&>;

// He has reached a level, or more than one.
using LevelUp = Occasion<Purse&>;

// One player's fight, as its settlement has it.
struct FightReport {
  int style = 0, map = 0;
  bool won = false;
  int kills = 0, deaths = 0;
  int rank = 0, sideRank = 0;  // by kills, among all and on his side; from 1, 0: nobody knows
  bool best = false;           // most valuable of all
  int weapon = 0;              // that he wore
  int godlike = 0;             // how often he beat nine in a row
  int people = 1;              // in the fight, robots left out
};
// Comes before the player hears of the result, within the change that pays him.
using AfterFight = Occasion<Purse&, const FightReport&>;

// Something was counted, whoever did: the counter's key, the entry in it (see Purse.h) and its value. Of records only
// `now` counts: how good it was this time.
struct Counted {
  std::string_view key, what;
  int by, now;
  bool record = false;
};
using OnCount = Occasion<Purse&, const Counted&>;

}  // namespace host
