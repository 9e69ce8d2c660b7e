// What players wear and use.
#include "engine/base/text.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Purse.h"
#include "host/Subject.h"

namespace host {

// Wears an item in place of the one of its kind. Kinds follow from the ids: 1xxxx weapons, 2xxxx hats ...
static const Answer wear(4, 2, [](Game& game, Link& link, const Json& request) {
  constexpr int FirstKind = 100;
  Player& player = *link.player;
  const int id = request["itemId"].Int();
  if (!player.items.contains(id)) return link.Refuse("没有这个物品");
  const int kind = id / 10000;
  std::string changed, equips;
  for (auto& [other, held] : player.items)
    if (other / 10000 == kind && held.wear != (other == id)) {
      held.wear = other == id;
      changed += (changed.empty() ? "" : "#") + ItemText(other, held);
    }
  for (const auto& [other, held] : player.items)
    if (held.wear) equips += Format("{}{},{}", equips.empty() ? "" : ";", FirstKind + other / 10000, other);
  player.info.Set("Equipids", equips);
  game.host.state.Save(player);
  link.Done();
  link.Push(6, Json::Of({{"items", changed}}));
  link.Push(3, Json::Of({{"equipids", equips}}));
  if (const Room* const room = game.rooms.Of(player.id)) game.rooms.ToRoom(*room, game.rooms.Text(*room, 0));
});

static const Answer others(4, [](Game&, Link& link, const Json&) { link.Refuse("没有这个物品"); });

}  // namespace host
