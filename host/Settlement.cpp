#include "host/Settlement.h"

#include "data/EventTimes.h"
#include "engine/base/text.h"
#include "host/Game.h"

namespace host {

Purse::Pushes Settle(Game& game, Player& player, const FightReport& report, int left, int right,
                     const std::string& figures) {
  constexpr int Experience = 200, ForWinners = 120, ForLosers = 60, BestGets = 5;  // a fifth more
  Purse purse(game, player);
  const bool twice = DoubleExperience();
  const CardBonus cards = UseCards(purse, report);
  const int experience = Experience * (100 + cards.experience + (twice ? 100 : 0)) / 100;
  int gold = report.won ? ForWinners : ForLosers;
  if (report.won && report.best) gold += gold / BestGets;
  gold += gold * cards.gold / 100;
  purse.Experience(experience);
  purse.Social("copper", player.social["copper"].Int() + gold);
  purse.Count("add", "1", gold);
  AfterFight::Tell(purse, report);
  player.settlement = Json::Of({{"tp", 11},
                                {"iswin", report.won ? 1 : 0},
                                {"cnt1", left},
                                {"cnt2", right},
                                {"results", figures},
                                {"gexp", experience},
                                {"rewards", Format("1,{}", gold)},
                                {"addItemIds", cards.counted},
                                {"expadd", twice ? "2,1" : ""},  // by an event, all of it once more
                                {"coinsadd", ""}});
  purse.Push(12, player.settlement);
  return purse.KeepForLater();
}

}  // namespace host
