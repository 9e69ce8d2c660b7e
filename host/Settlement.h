// What a fight brings.
#pragma once

#include <string>

#include "host/Purse.h"
#include "host/Subject.h"

namespace host {

// What cards add to a fight's pay. They wear out by that.
struct CardBonus {
  int experience = 0, gold = 0;  // percent
  std::string counted;           // which cards: "120001,120011"
};
CardBonus UseCards(Purse& purse, const FightReport& report);

// Pays one player, and returns what he is to be told. `figures`: everybody's, as the settlement's pages read them.
Purse::Pushes Settle(Game& game, Player& player, const FightReport& report, int left, int right,
                     const std::string& figures);

}  // namespace host
