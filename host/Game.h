// The game behind the logic server. What belongs to a subject stands in that subject's own file: see Subject.h.
#pragma once

#include "host/Host.h"
#include "host/Places.h"
#include "host/Rooms.h"
#include "host/Teams.h"

class Role;

namespace host {

class Game {
 public:
  explicit Game(Host& host) : host(host), rooms(*this), teams(*this), places(*this) { WaitMinutes(); }
  void Handle(Link& link, int command, const Json& request);
  void Push(int role, int command, const Json& push);  // nothing when he is away
  Json LoginReply(const Player& player);
  // All that a player's windows show, as a new login would tell it: after a lost link, on a new day. A client puts it
  // in the place of what it had.
  void TellAll(Link& link);
  void TellBelongings(Link& link);

  // The game's own tables, conditions, goals and prices speak of this player, until the next one is asked about:
  //   game.Ask(*link.player);
  //   if (UITool::GetConditionCurNum(condition, 1) < aim) return link.Refuse("还不能领取");
  const Role& Ask(const Player& player);
  void TellTime(Link& link);
  void PassTime();  // tells whoever is there what begins by now

  Host& host;
  Rooms rooms;
  Teams teams;
  Places places;

 private:
  void WaitMinutes();
};

// "2026-01-05 12:30:00", as most records have their times.
std::string TimeText(int64_t unixSeconds);

// When the player's last one is over. True: it is a new one, and his windows show yesterday's.
bool BeginDay(Game& game, Player& player);

}  // namespace host
