/*
 * Keeps the place of a player who lost his connection for about a minute, then frees it if he
 * stays away. Lose numbers the loss and sets a timer; Free acts only if that loss is still the
 * latest and he has no link. Begin takes him out of his team and of a room that does not expect
 * him, and Tell shows him where he still belongs.
 */
#include "host/Places.h"

#include "host/Game.h"
#include "host/Link.h"
#include "host/Subject.h"

namespace host {

void Places::Lose(int role, double since) {
  constexpr double Patience = 60;  // seconds
  Player& player = *game.host.state.ById(role);
  // What has passed already is taken off: 45 seconds leave 15, and 60 or more still leave 1.
  game.host.After(std::max(1.0, Patience - since), [this, role, loss = ++player.losses] { Free(role, loss); });
  Presence::Tell(game, role);  // last: on a full disk it fails
}

// Who came back and went again has another minute.
void Places::Free(int role, int loss) {
  constexpr double Again = 10;
  if (game.host.LinkOf(role) || game.host.state.ById(role)->losses != loss) return;
  game.teams.Leave(role, Teams::Vanishes);
  const Room* const room = game.rooms.Of(role);
  if (!room) return;
  // A seat in a running fight that no longer gathers is kept for now. The tries go on with the
  // same loss, so they end when he is back.
  if (room->fighting && !room->gathers) return game.host.After(Again, [this, role, loss] { Free(role, loss); });
  game.rooms.Kick(role);
}

void Places::Begin(int role) {
  game.teams.Leave(role, Teams::Vanishes);
  if (!game.rooms.Expects(role)) game.rooms.Kick(role);
  if (Room* const room = game.rooms.Of(role); room && room->gathers) room->loaded.erase(role);
  Presence::Tell(game, role);
}

void Places::Tell(Link& link) {
  const int role = link.player->id;
  if (const Room* const room = game.rooms.Of(role)) link.Push(12, game.rooms.Text(*room, 0));
  game.teams.TellWhole(link);
  Presence::Tell(game, role);
}

}  // namespace host
