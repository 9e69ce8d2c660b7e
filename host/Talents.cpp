// Talents: each level of the role brings points, which raise them.
#include "data/CharacterService.h"
#include "data/GameCache.h"
#include "engine/base/text.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Purse.h"
#include "host/Subject.h"

namespace host {

namespace {

constexpr const char* Talents = "innate";

// The talents lie in the role's config as one text, "id,level;id,level", which the raise answer
// below writes anew as a whole.
std::vector<CharacterInnate> RaisedBy(const Player& player) {
  return CharacterService::ReadTalents(player.config[Talents].String());
}

// Nothing stores the points spent: they are counted again from the talents. The row of a level
// holds the price of the step up from it, so a talent at level 2 has paid rows 0 and 1. With needs
// of 1 and 2 there, a role of level 10 has 20 - 3 = 17 points left.
int PointsLeft(const Player& player) {
  constexpr int PointsOfALevel = 2;
  int left = PointsOfALevel * player.info["level"].Int();
  for (const CharacterInnate& talent : RaisedBy(player))
    for (int level = 0; level < talent.Level; ++level)
      if (const InnateLevel* const paid = CharacterService::GetInnateLevel(talent.InnateID, level))
        left -= paid->NeedEnergy;
  return left;
}

const LoginPart points([](Game&, const Player& player, Json& reply) {
  Json social = reply["social"];
  reply.Set("social", social.Set("InnatePoint", PointsLeft(player)));
});
const LevelUp more([](Purse& purse) { purse.Social("InnatePoint", PointsLeft(purse.player)); });
const SeatPart fight([](const Player& player, Json& seat) { seat.Set("innate", player.config[Talents].String()); });

const Answer raise("InnateUpGrade", [](Game& game, Link& link, const Json& request) {
  constexpr int Gold = 1;
  Player& player = *link.player;
  const int id = request["ciid"].Int();
  game.Ask(player);
  const auto talent = CharacterService::GetCharacterInnateByInnateID(id);
  if (!talent) return link.Refuse("天赋还没有解锁");
  const InnateLevel* const price = CharacterService::GetInnateLevel(id, talent->Level);
  // Both rows must exist: the present one names the price, the next one shows that there is a
  // level to reach.
  if (!price || !CharacterService::GetInnateLevel(id, talent->Level + 1)) return link.Refuse("天赋已经满级");
  if (PointsLeft(player) < price->NeedEnergy) return link.Refuse("天赋点不够！");
  Purse purse(game, player);
  if (!purse.Pay(Gold, price->NeedMoney)) return link.Refuse("金币不够！");
  std::string text = Format("{},{}", id, talent->Level + 1);
  // The raised talent already stands at the front with its new level, so its old entry is left
  // out.
  for (const CharacterInnate& other : RaisedBy(player))
    if (other.InnateID != id) text += Format(";{},{}", other.InnateID, other.Level);
  purse.Config(Talents, text);
  // Comes after the new text is set, since PointsLeft counts from the config.
  purse.Social("InnatePoint", PointsLeft(player));
  purse.Keep();
  link.Done();
  game.rooms.Refresh(player.id);
});

}  // namespace

}  // namespace host
