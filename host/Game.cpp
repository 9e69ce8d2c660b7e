/*
 * Passes a link's requests to the handler registered for them and builds what a client is told
 * about its player as a whole. LoginReply is the common source: TellAll pushes it with the friends
 * added, and Ask turns it into the shared GameCache::GameUserInfo that the game's own tables read.
 * A timer that renews itself calls PassTime every minute, which tells a player everything again
 * when his day has changed.
 */
#include "host/Game.h"

#include <ctime>

#include "core/SystemTime.h"
#include "data/GameCache.h"
#include "data/Role.h"
#include "host/Friends.h"
#include "host/Link.h"
#include "host/Purse.h"
#include "host/Subject.h"

namespace host {

static constexpr int Clock = 800;

void Game::TellTime(Link& link) {
  if (link.player) link.Push(Clock, Json::Of({{"h", Now()}}));
}

void Game::Handle(Link& link, int command, const Json& request) {
  constexpr int ByName = 70;
  if (command == Clock) return TellTime(link);
  if (!link.player) return link.Refuse("请重新登录");
  const Answer::Call answer = Answer::For(command, request["tp"].String());
  if (!answer) return link.Reply(Json::Of({{"succ", 0}}));
  // A request by name has its name in the outer "tp" and its arguments in "param", so the "tp"
  // that a handler such as GuildOffer reads is the inner one.
  answer(*this, link, command == ByName ? request["param"] : request);
}

void Game::Push(int role, int command, const Json& push) {
  if (Link* const link = host.LinkOf(role)) link->Push(command, push);
}

Json Game::LoginReply(const Player& player) {
  Json reply = Json::Of({{"succ", 1},
                         {"uid", player.id},
                         {"roleId", player.id},
                         {"createtime", player.since},
                         {"servertime", Now()},
                         {"info", player.info},
                         {"social", player.social},
                         {"config", player.config},
                         {"ext", 1}});  // requests by name are answered
  for (const auto& [key, record] : player.records.Members()) reply.Set(key, record);
  LoginPart::Tell(*this, player, reply);
  return reply;
}

void Game::TellAll(Link& link) {
  constexpr int Everything = 56;
  link.Push(Everything, LoginReply(*link.player).Set("friends", PeopleOf(*this, *link.player)));
  TellBelongings(link);
}

void Game::TellBelongings(Link& link) {
  constexpr int Belongings = 6;
  std::string items;
  for (const auto& [id, held] : link.player->items) items += (items.empty() ? "" : "#") + ItemText(id, held);
  link.Push(Belongings, Json::Of({{"items", items}, {"all", 1}}));
}

const Role& Game::Ask(const Player& player) {
  SystemTime::syncTimeLong(Now());
  // This replaces the role behind the reference that the last call returned.
  GameCache::GameUserInfo = Role::FromLogin(LoginReply(player));
  Role& role = *GameCache::GameUserInfo;
  for (const auto& [id, held] : player.items)
    role.roleItemList.push_back({player.id, id, held.num, held.wear, held.since, held.expiry});
  return role;
}

void Game::PassTime() {
  // The loop walks a copy, so links may come or go while players are told.
  for (const auto& link : std::set(host.links))
    if (link->player && BeginDay(*this, *link->player)) TellAll(*link);
  EachMinute::Tell(*this);
}

void Game::WaitMinutes() {
  constexpr double Minute = 60;
  host.After(Minute, [this] {
    WaitMinutes();  // first: on a full disk the rest fails
    PassTime();
  });
}

std::string TimeText(int64_t unixSeconds) {
  const time_t time = unixSeconds;
  tm local{};
  localtime_r(&time, &local);
  std::array<char, 32> text;
  // strftime returns the length written, 19 for a four-digit year, which becomes the string's
  // length.
  return {text.data(), std::strftime(text.data(), text.size(), "%Y-%m-%d %H:%M:%S", &local)};
}

}  // namespace host
