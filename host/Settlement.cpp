#include "host/Settlement.h"

#include "data/EventTimes.h"
#include "engine/base/text.h"
#include "host/Game.h"

namespace host {

Purse::Pushes Settle(Game& game, Player& player, const FightReport& report, int left, int right,
                     const std::string& figures) {
  constexpr int Gold = 120, Experience = 200;
  Purse purse(game, player);
  const bool twice = DoubleExperience();
  purse.Experience(Experience * (twice ? 2 : 1));
  purse.Social("copper", player.social["copper"].Int() + Gold);
  purse.Count("add", "1", Gold);
  AfterFight::Tell(purse, report);
  purse.Push(12, Json::Of({{"tp", 11},
                           {"iswin", report.won ? 1 : 0},
                           {"cnt1", left},
                           {"cnt2", right},
                           {"results", figures},
                           {"rewards", Format("1,{}", Gold)},
                           {"expadd", twice ? "2,1" : ""},
                           {"coinsadd", ""}}));  // by an event, all of it once more
  return purse.KeepForLater();
}

}  // namespace host
