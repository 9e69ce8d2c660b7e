// The weekend's battle of the camps, for whoever puts people together.
#pragma once

namespace host {

class Game;

// For which camp somebody fights now, player or neighbour: 1 or 2; 0: for none, or nobody fights.
int CampOf(Game& game, int role);
// Friends of both may play together, but not in one team.
inline bool AreFoes(int camp, int other) { return camp && other && camp != other; }

}  // namespace host
