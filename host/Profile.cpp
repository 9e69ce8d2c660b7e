// Names, profiles, and what a player was shown.
#include "engine/base/text.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Neighbours.h"
#include "host/Purse.h"
#include "host/Settlement.h"
#include "host/Subject.h"
#include "host/Written.h"

namespace host {

namespace {

constexpr int User = 13;
constexpr const char* RandomNames[] = {"小墨鱼", "彩虹鱼", "泡泡龙", "海风", "蓝莓", "浪花", "橙子", "柠檬"};

// A list of numbers; each once. Whether this one is new.
bool AddTo(Game& game, Link& link, const char* list, const Json& request) {
  // Ids of either sign are taken, from -99999 to 99999; zero and everything beyond is refused.
  constexpr int Most = 100000;
  const int number = request[list].Int();
  if (number == 0 || number <= -Most || number >= Most) {
    link.Refuse("没有这个引导");
    return false;
  }
  Player& player = *link.player;
  const std::string old = player.info[list].String(), id = std::to_string(number);
  // The commas around both sides keep an id from being found inside a longer one: in "12,3" the
  // search for ",2," fails, and 2 is added as "12,3,2".
  const bool isNew = !Contains("," + old + ",", "," + id + ",");
  if (isNew) player.info.Set(list, old.empty() ? id : old + "," + id);
  game.host.state.Save(player);
  // An id that was there already is answered with Done as well; only the return value tells them
  // apart.
  link.Done();
  return isNew;
}

const Answer others(User, [](Game&, Link& link, const Json&) { link.Done(); });

const Answer rename(User, 1, [](Game& game, Link& link, const Json& request) {
  constexpr size_t Longest = 23;  // bytes
  const auto name = WrittenName(request["nm"], Longest);
  if (!name || name->size() > Longest) return link.Refuse("名字长度不合适");
  if (game.host.state.NameTaken(*name)) return link.Refuse("名字已被使用");
  constexpr int Card = 70031;  // the first name costs nothing
  Purse purse(game, *link.player);
  // The first name skips Pay, since the name before it is empty. A refusal leaves the purse
  // unkept, and its destructor puts the player back.
  if (!link.player->info["name"].String().empty() && !purse.Pay(Card, 1)) return link.Refuse("需要一张改名卡");
  purse.Info("name", *name);
  purse.Keep();
  link.Done();
});

const Answer randomName(User, 2, [](Game&, Link& link, const Json&) {
  // The clock in milliseconds picks both parts: a moment that ends in 123 gives 123 % 8 = 3, and
  // so 海风123. Nothing is reserved by this; rename still checks the name.
  const size_t pick = static_cast<size_t>(Now()) % std::size(RandomNames);
  link.Reply(Json::Of({{"succ", 1}, {"nm", Format("{}{}", RandomNames[pick], Now() % 1000)}}));
});

const Answer guide(User, 3, [](Game& game, Link& link, const Json& request) {
  constexpr int FirstFight = 1;
  // AddTo has answered the client by now, with Done or a refusal, so what follows must not reply
  // again.
  const bool isNew = AddTo(game, link, "guide", request);
  if (request["guide"].Int() != FirstFight) return;
  // Who closed the window in it fights it anew.
  if (isNew || Begun::Of(*link.player).IsFirst()) Begun::First(game, *link.player);
});

const Answer profile(User, 4, [](Game& game, Link& link, const Json& request) {
  const auto person = PersonOf(game, request["id"].Int());
  if (!person) return link.Refuse("查无此人");
  link.Reply(Json::Of(
      {{"succ", 1}, {"info", person->Info()}, {"equip", person->equips}, {"title", std::to_string(person->title)}}));
});

const Answer function(User, 5, [](Game& game, Link& link, const Json& request) { AddTo(game, link, "func", request); });

}  // namespace

}  // namespace host
