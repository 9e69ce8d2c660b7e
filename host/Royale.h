// Battle royales: who is in them, and what they bring. They run on the player's own client.
#pragma once

namespace host {

class Game;
struct Team;

constexpr int RoyaleStyle = 7;
const char* CantStartRoyale(const Team& team);  // null: it can
void StartRoyale(Game& game, Team& team);

}  // namespace host
