// Where players are, and what becomes of their places when they are gone: nobody waits for long for somebody who quit,
// and whoever comes back finds his place, or hears that it is taken.
#pragma once

namespace host {

class Game;
class Link;

class Places {
 public:
  explicit Places(Game& game) : game(game) {}
  // His link is lost. A minute later his seat is free and his team goes on without him, unless he is back. A fight
  // keeps his place until it ends.
  void Lose(int role, double since = 0);  // seconds
  // His client has just started, and shows neither a room nor a team. Only a fight waits for him.
  void Begin(int role);
  // His client was away, and may show a room or a team from before: it learns where he is now.
  void Tell(Link& link);

 private:
  void Free(int role, int loss);

  Game& game;
};

}  // namespace host
