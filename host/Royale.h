// Battle royales: who is in them, and what they bring.
#pragma once

#include <cstddef>
#include <vector>

namespace host {

class Game;
struct Team;

constexpr int RoyaleStyle = 7;
constexpr size_t FightersAlone = 12;  // at most; more come in teams
constexpr int TeamOf(size_t fighters, int loc) {
  constexpr int TeamSize = 4;
  return (loc - 1) / (fighters > FightersAlone ? TeamSize : 1);
}
void StartRoyale(Game& game, const std::vector<Team*>& teams);  // all of one kind

}  // namespace host
