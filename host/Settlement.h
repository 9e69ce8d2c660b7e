// What a fight brings.
#pragma once

#include <string>

#include "engine/base/fields.h"
#include "host/Purse.h"
#include "host/Room.h"
#include "host/Subject.h"

namespace host {

// The fight that began last for a player, as his state keeps it: only that one is paid, and once.
struct Begun {
  int room = 0, style = 0, map = 0;  // room 0: none, or it is paid
  int people = 1;                    // in it, robots left out
  bool onTheLeft = true;
  int64_t at = 0;  // Unix milliseconds
  FIELDS(room, style, map, people, onTheLeft, at)

  static Begun Of(const Player& player);
  static void For(Game& game, const Room& room);  // for everybody in it; throws when it can't be kept
  static void First(Game& game, Player& player);  // a newcomer's, with robots that only his client knows
  static void Forget(Player& player);
  // Longer than the quickest needs, and not yesterday.
  bool HasLasted(const Game& game) const;
  bool IsFirst() const { return room < 0; }
};

// What cards add to a fight's pay. They wear out by that.
struct CardBonus {
  int experience = 0, gold = 0;  // percent
  std::string counted;           // which cards: "120001,120011"
};
CardBonus UseCards(Purse& purse, const FightReport& report);

// How it ended, as the pages after a fight read it.
Json ResultText(bool won, int left, int right, const std::string& figures);

// Pays one player for the fight that he began, and returns what he is to be told. `figures`: everybody's, as the
// settlement's pages read them.
Purse::Pushes Settle(Game& game, Player& player, const FightReport& report, int left, int right,
                     const std::string& figures);

}  // namespace host
