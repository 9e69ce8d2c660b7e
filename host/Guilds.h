// Guilds, which players call teams: who is in them, and what they have together.
#pragma once

#include <string_view>
#include <vector>

namespace host {

class Game;

std::vector<int> MembersOf(Game& game, int role);  // of his guild, himself included; empty without one

}  // namespace host
