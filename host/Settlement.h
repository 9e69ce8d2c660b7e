// What a fight brings.
#pragma once

#include <string>

#include "host/Purse.h"
#include "host/Subject.h"

namespace host {

// Pays one player, and returns what he is to be told. `figures`: everybody's, as the settlement's pages read them.
Purse::Pushes Settle(Game& game, Player& player, const FightReport& report, int left, int right,
                     const std::string& figures);

}  // namespace host
