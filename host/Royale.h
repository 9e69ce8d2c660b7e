// Battle royales: who is in them, and what they bring.
#pragma once

#include <vector>

namespace host {

class Game;
struct Team;

constexpr int RoyaleStyle = 7;
void StartRoyale(Game& game, const std::vector<Team*>& teams);  // all of one kind

}  // namespace host
