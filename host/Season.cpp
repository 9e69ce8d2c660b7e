/*
 * Notes at a season's start which step a player had reached in the one before, and later hands out
 * the box for it once. Both halves meet in one config entry of the player.
 */
#include "host/Season.h"

#include "data/ActivityRows.h"
#include "data/GameCache.h"
#include "data/RewardRows.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Purse.h"
#include "host/Subject.h"

namespace host {

namespace {

constexpr const char* Kept = "rankSeas";  // "season,step,claimed"

const Answer claim(15, 17, [](Game& game, Link& link, const Json& request) {
  constexpr int Boxes = 9;
  const std::string text = link.player->config[Kept].String();
  const auto parts = Split(text, ",");
  const RewardTable::Rows* const boxes = GameCache::Reward.Find(Boxes);
  const Reward* const box = boxes ? boxes->Find(request["id"].Int()) : nullptr;
  // The box must belong to the very step noted; an entry with fewer than three parts counts as
  // none.
  if (parts.size() < 3 || !box || ToInt(box->Condition) != ToInt(parts[1])) return link.Refuse("没有这个奖励");
  if (ToInt(parts[2]) != 0) return link.Refuse("已经领取过了");
  Purse purse(game, *link.player);
  // Marks the box as claimed, so that a second request is refused.
  purse.Config(Kept, Format("{},{},1", parts[0], parts[1]));
  const SexRewards inside = ReadRewards({"Rewardinfo", box->Rewardinfo}, {.lenient = true});
  purse.Give(link.player->info["sex"].Int() == 1 ? inside.man : inside.woman);
  purse.Keep(Purse::Shown);
  link.Done();
});

}  // namespace

void BeginSeason(Purse& purse, const ActivityTime& season) {
  // Season 5 with step 12 writes "4,12,0"; the first season has none before it.
  if (const int step = purse.player.info["step"].Int(); step > 0 && season.Num > 1)
    purse.Config(Kept, Format("{},{},0", season.Num - 1, step));
  BeginBadge(purse);
}

}  // namespace host
