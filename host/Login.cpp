// Who comes, comes back, and finds a new day.
#include <ctime>

#include "core/TimeAction.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Neighbours.h"
#include "host/Purse.h"
#include "host/Subject.h"

namespace host {

namespace {

// One client for each player: the newer one stays.
void KeepOnly(const Link& link) {
  for (const auto& other : std::set(link.host.links))
    if (other.get() != &link && other->player == link.player) other->Close();
}

const Answer login(1, [](Game& game, Link& link, const Json& request) {
  KeepOnly(link);
  Player& player = *link.player;
  game.places.Begin(player.id);
  if (request.Has("sex") || player.info["sex"].Int() == 0) {
    player.info.Set("sex", request["sex"].Int(1));
    player.info.Set("color", request["cc"].Int(1));
    player.info.Set("eyeColor", request["ec"].Int());
  }
  if (link.rule && link.rule->Is("level")) player.info.Set("level", static_cast<int>(link.rule->Number()));
  if (IsEverybodyLong()) player.info.Set("name", LongName);
  if (link.rule && link.rule->Is("days"))
    player.more.Set("day", player.more["day"].Int() - static_cast<int>(link.rule->Number()));
  game.host.state.Save(player);
  BeginDay(game, player);
  Json reply = game.LoginReply(player);
  reply.Set("joinRoom", game.rooms.Expects(player.id));
  link.Reply(std::move(reply));
  game.TellBelongings(link);
  AtLogin::Tell(game, link);
});

// His client runs on, and knows what was so before.
const Answer again(2, [](Game& game, Link& link, const Json&) {
  KeepOnly(link);
  Player& player = *link.player;
  if (link.rule && link.rule->Is("rid")) game.rooms.Kick(player.id);
  BeginDay(game, player);
  Json reply = Json::Of({{"succ", 1}, {"joinRoom", game.rooms.Expects(player.id)}});
  if (!game.rooms.Of(player.id)) reply.Set("rid", 0);
  link.Reply(std::move(reply));
  game.TellAll(link);
  game.places.Tell(link);
  AtLogin::Tell(game, link);
});

const Answer time("SyncTime",
                  [](Game&, Link& link, const Json&) { link.Reply(Json::Of({{"succ", 1}, {"serverTime", Now()}})); });

}  // namespace

bool BeginDay(Game& game, Player& player) {
  const auto today = std::chrono::floor<std::chrono::days>(TimeAction::TimeStampToDateTime(Now()));
  const auto number = static_cast<int>(today.time_since_epoch().count());
  const int days = number - player.more["day"].Int();
  // Clocks jump. A little back it is still the same day; farther, days are counted from there, and nothing is paid.
  constexpr int ALittle = 2;
  if (days <= 0) {
    if (days < -ALittle) player.more.Set("day", number);
    return false;
  }
  Purse purse(game, player);
  player.more.Set("day", number);
  player.records.Set("dayConfig", Json::Of({}));
  NewDay::Tell(purse, days);
  purse.KeepForLater();
  return true;
}

}  // namespace host
