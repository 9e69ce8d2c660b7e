// Battle royales: who is in them, and what they bring.
#pragma once

#include <vector>

namespace host {

class Game;
struct Room;
struct Team;

constexpr int RoyaleStyle = 7;
void StartRoyale(Game& game, const std::vector<Team*>& teams);  // all of one kind
// Where they gather before.
void ShowIsland(Game& game, Room& room, int role, bool comesBack);
void LeaveIsland(Game& game, const Room& room, int role);  // the others see it

}  // namespace host
