// What the first training brings, once for each player.
#include "host/Game.h"
#include "host/Link.h"
#include "host/Purse.h"
#include "host/Subject.h"

namespace host {

static const Answer settlement("NewCharacterSettlement", [](Game& game, Link& link, const Json&) {
  constexpr int Gold = 1, Amount = 300;
  if (!link.player->more["trained"].Bool()) {
    link.player->more.Set("trained", true);
    Purse purse(game, *link.player);
    purse.Give(Gold, Amount);
    purse.Keep(Purse::Shown);
  }
  link.Done();
});

}  // namespace host
