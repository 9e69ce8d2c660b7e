// What a fight counts for, in tasks, events and achievements.
#include "data/Item.h"
#include "engine/base/text.h"
#include "host/Game.h"
#include "host/Purse.h"
#include "host/Subject.h"

namespace host {

static const AfterFight counters([](Purse& purse, const FightReport& report) {
  // Each for its style and its map.
  const std::string style = std::to_string(report.style), map = std::to_string(report.map);
  // Flags come in as 0 or 1, so a lost fight passes 0 for its win and leaves no entry.
  const auto count = [&](const char* byStyle, const char* byMap, int by) {
    if (by <= 0) return;
    purse.CountStyle(byStyle, report.style, by);
    purse.Count(byMap, map, by);
  };
  count("modelNum", "mapNum", 1);
  count("modelVic", "mapVic", report.won);
  count("modelMvp", "mapMvp", report.best);
  count("modelKill", "mapKill", report.kills);
  count("modelGodly", "mapGodly", report.godlike);
  purse.Best("modelSingleKill", style, report.kills);
  purse.Best("mapSingleKill", map, report.kills);
  if (report.deaths == 0) purse.Count("modelNoDie", style);
  if (report.rank == 1) purse.Count("modelMaxKill", style);
  // Only for lost fights: style 3 and second place on his side count under "3,2".
  if (!report.won && report.sideRank > 0) purse.Count("killRank", Format("{},{}", style, report.sideRank));

  // The longest series of them so far.
  Json series = purse.player.more["series"].IsNull() ? Json::Of({}) : purse.player.more["series"];
  // A win adds one to the style's running series and anything else puts it back to 0. The running
  // number is kept in "series", apart from the records that Best holds.
  const int now = report.won ? series[style].Int() + 1 : 0;
  purse.player.more.Set("series", series.Set(style, now));
  purse.Best("modelwinning", style, now);
  purse.Best("mapwinning", map, now);

  const Item* const weapon = Item::GetItemByID(report.weapon);
  // Only weapon counters may follow, since a fight with an unknown weapon ends here.
  if (!weapon) return;
  const std::string kind = std::to_string(weapon->Subtype2);
  if (report.won) purse.Count("weaponVic", kind);
  // Counted twice, for the style and for -1, which stands for any style: kind 7 in style 3 goes to
  // "3,7" and "-1,7".
  for (const int which : {report.style, -1}) {
    const std::string both = Format("{},{}", which, kind);
    if (report.best) purse.Count("modelWeaponMvp", both);
    if (report.kills > 0) purse.Count("modelWeaponKill", both, report.kills);
  }
});

}  // namespace host
