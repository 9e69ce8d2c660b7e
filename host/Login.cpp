// Who comes, comes back, and finds a new day.
#include <ctime>

#include "core/TimeAction.h"
#include "host/FightServer.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Neighbours.h"
#include "host/Purse.h"
#include "host/Records.h"
#include "host/Subject.h"

namespace host {

namespace {

// One client for each player: the newer one stays.
void KeepOnly(const Link& link) {
  for (const auto& other : std::set(link.host.links))
    if (other.get() != &link && other->player == link.player) other->Close();
}

// All belongings at once.
void PushItems(Link& link) {
  std::string items;
  for (const auto& [id, held] : link.player->items) items += (items.empty() ? "" : "#") + ItemText(id, held);
  link.Push(6, Json::Of({{"items", items}}));
}

const Answer login(1, [](Game& game, Link& link, const Json& request) {
  KeepOnly(link);
  Player& player = *link.player;
  player.lostRoom = 0;  // this client knows of none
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
  BeginDay(game, player, false);
  Json reply = game.LoginReply(player);
  reply.Set("joinRoom", game.host.fights->Expects(player.id));
  link.Reply(std::move(reply));
  PushItems(link);
  AtLogin::Tell(game, link);
});

const Answer again(2, [](Game& game, Link& link, const Json&) {
  KeepOnly(link);
  Player& player = *link.player;
  if (link.rule && link.rule->Is("rid")) game.rooms.Kick(player.id);
  const Room* const room = game.rooms.Of(player.id);
  Json reply = Json::Of({{"succ", 1}, {"joinRoom", game.host.fights->Expects(player.id)}});
  if (const int lost = std::exchange(player.lostRoom, 0); lost && !room) reply.Set("rid", lost);
  link.Reply(std::move(reply));
  link.Push(3, player.info);
  link.Push(5, player.social);
  PushItems(link);
  TellRecords(game, player);
  if (room) link.Push(12, game.rooms.Text(*room, 0));
  AtLogin::Tell(game, link);
});

}  // namespace

void BeginDay(Game& game, Player& player, bool tells) {
  const auto today = std::chrono::floor<std::chrono::days>(TimeAction::TimeStampToDateTime(Now()));
  const auto number = static_cast<int>(today.time_since_epoch().count());
  const int before = player.more["day"].Int();
  if (before == number) return;
  Purse purse(game, player);
  player.more.Set("day", number);
  player.records.Set("dayConfig", Json::Of({}));
  NewDay::Tell(purse, number - before);
  const Purse::Pushes pushes = purse.KeepForLater();
  if (!tells) return;
  for (const auto& [command, push] : pushes) game.Push(player.id, command, push);
  TellRecords(game, player);
}

}  // namespace host
