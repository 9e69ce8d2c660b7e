// The season's badge: experience, levels with their rewards, and tasks that pay by themselves.
#include <set>

#include "core/SettingUtil.h"
#include "core/TimeAction.h"
#include "data/BadgeState.h"
#include "data/EventTimes.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/Role.h"
#include "data/ShopRows.h"
#include "engine/base/text.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Purse.h"
#include "host/Season.h"
#include "host/Shops.h"
#include "host/Subject.h"
#include "ui/UITool.h"

namespace host {

namespace {

// Keeps the season's badge: a card with level and experience, rewards claimed by request, and
// tasks that pay without one. Each counted event goes into the weekly and the season's counters at
// once, and a moment later PayTasks compares them with the targets. Experience comes in as an item
// and is turned into levels on the card. BeginBadge sets the card and all its records back to
// their start.
constexpr int BadgePush = 21;
enum Progress { Week = 5, Season = 6 };  // which counters a condition reads

// "premium,level,experience"
struct Card {
  int premium = 0, level = 1, exp = 0;
  static Card Of(const Player& player) {
    const std::string text = player.social["monthCard"].String();
    const auto fields = Split(text, ",");
    // A text without exactly three fields, such as that of a player who has no card yet, gives the
    // default card: not premium, level 1, no experience.
    if (fields.size() != 3) return {};
    return {ToInt(fields[0]), std::max(1, ToInt(fields[1])), ToInt(fields[2])};
  }
  std::string Text() const { return Format("{},{},{}", premium, level, exp); }
};

// Experience needed to leave a level. Callers must take 0 as the end, not as a level that costs
// nothing.
int NeededAt(int level) {
  constexpr int BadgeLevels = 4;
  for (const LvExp& row : GameCache::LvExp)
    if (row.Type == BadgeLevels && row.Grade == level) return row.UpExp;
  return 0;  // the last level
}

// Handles this item as experience on the card instead of a thing in the bag. The need is read anew
// after each step: with 90 of 100 and 30 more, the level rises by one and 20 stay for the next.
const Purse::Credits experience(static_cast<int>(Item_ID::徽章经验), [](Purse& purse, int num) {
  Card card = Card::Of(purse.player);
  card.exp += num;
  for (int need = NeededAt(card.level); need > 0 && card.exp >= need; need = NeededAt(card.level))
    card.exp -= need, ++card.level;
  purse.Social("monthCard", card.Text());
});

// With the premium badge come all its rewards up to the level that he has.
const Recharged premium([](Purse& purse, const Recharge& pack) {
  if (pack.ItemId != EnumUtil::MonthcardItemId) return;
  Card card = Card::Of(purse.player);
  card.premium = 1;
  purse.Social("monthCard", card.Text());
});

const Answer claim(27, 5, [](Game& game, Link& link, const Json& request) {
  game.Ask(*link.player);
  const BadgeState badge = BadgeState::Now();
  const bool free = request["isFree"].Bool();
  const TrinketLv* const row = GameCache::trinketLvList.Find(request["rid"].Int());
  // Rows of another season are refused even if their level would be reached.
  if (!row || row->season != badge.season || !badge.CanClaim(*row, free)) return link.Refuse("还不能领取");
  Purse purse(game, *link.player);
  purse.Give(badge.Rewards(*row, free));
  // The letter keeps the free and the premium reward of one row apart, so "12f" and then "12f,12v"
  // are both possible. "0" stands for an empty list.
  const std::string before = link.player->records["treward"].String(),
                    entry = Format("{}{}", row->id, free ? 'f' : 'v');
  purse.Record(BadgePush, "treward", before.empty() || before == "0" ? entry : before + "," + entry);
  purse.Keep(Purse::Shown);
  link.Done();
});

// Each week has tasks of its own.
const NewDay week([](Purse& purse, int) {
  const auto now = TimeAction::TimeStampToDateTime(Now());
  const auto month = std::chrono::year_month_day(std::chrono::floor<std::chrono::days>(now));
  // Month and week of the month, such as "3-2". A new month therefore also begins a new week of
  // tasks.
  const std::string week = Format("{}-{}", static_cast<unsigned>(month.month()), TimeAction::GetWeekOfMonth(now));
  // Runs each new day, but the counters are emptied just when the text differs from the stored
  // one.
  if (purse.player.more["badge"]["week"].String() == week) return;
  purse.player.more.Set("badge", Json::Of({{"week", week}}));
  purse.Record(BadgePush, "ttask", Json::Of({}));
});

// Pays what is reached, a moment after something was counted: a fight counts a dozen things at once.
void PayTasks(Game& game, Player& player) {
  game.Ask(player);
  const BadgeState badge = BadgeState::Now();
  Purse purse(game, player);
  // Collects the ids here and writes them once at the end, after both kinds of tasks have been
  // checked.
  std::string done = player.records["tctask"].String();
  for (const bool weekly : {true, false})
    for (const TrinketTask* const task : badge.Tasks(weekly)) {
      if (BadgeState::IsDone(*task)) continue;
      // Weekly tasks read the weekly counters and the others those of the season, so the same
      // condition can be met in one and open in the other.
      if (UITool::GetConditionCurNum(task->param, weekly ? Week : Season) < UITool::GetConditionTargetNum(task->param))
        continue;
      done = done.empty() || done == "0" ? std::to_string(task->id) : Format("{},{}", done, task->id);
      purse.Give({BadgeState::RewardOf(*task)});
    }
  // Nothing was added, so there is nothing to record or keep.
  if (done == player.records["tctask"].String()) return;
  purse.Record(BadgePush, "tctask", done);
  purse.Keep();
}

const OnCount counted([](Purse& purse, const Counted& count) {
  static std::set<int> waiting;
  for (const char* const record : {"ttask", "tstask"}) {
    Json counters = purse.player.records[record];
    // A missing record or one that isn't an object begins as an empty set of counters.
    if (!counters.IsObject()) counters = Json::Of({});
    CountIn(counters, count);
    counters.Set("login", purse.player.config["login"]);  // days in a row don't begin anew
    purse.Record(BadgePush, record, counters);
  }
  // The counters above are updated for each event; just the payment waits, once for each player.
  if (!waiting.insert(purse.player.id).second) return;
  // Takes the game and the id along, not the purse, which belongs to the caller and may be gone
  // when the timer runs.
  purse.game.host.After(0.2, [&game = purse.game, id = purse.player.id] {
    waiting.erase(id);
    if (Player* const player = game.host.state.ById(id)) PayTasks(game, *player);
  });
});

}  // namespace

void BeginBadge(Purse& purse) {
  // Writes "0,1,0": no premium, level 1, no experience.
  purse.Social("monthCard", Card().Text());
  purse.Record(BadgePush, "treward", "0");  // an empty text would change nothing
  purse.Record(BadgePush, "tctask", "0");
  purse.Record(BadgePush, "tstask", Json::Of({}));
  purse.Record(BadgePush, "ttask", Json::Of({}));
}

}  // namespace host
