/*
 * Remembers the fight that each player began last and works out what he gets for it. For and First
 * write the record under one key of Player::more, Of reads it back, and Settle takes it away after
 * the pay, the rewards and the settlement's text are made up. Settle doesn't look at the record
 * itself, so whether a fight may be paid is for its callers to find out, by Of and HasLasted.
 */
#include "host/Settlement.h"

#include "data/CmdRoom.h"
#include "data/EventTimes.h"
#include "data/FightRules.h"
#include "engine/base/json.h"
#include "engine/base/text.h"
#include "host/Game.h"
#include "host/Modes.h"

namespace host {

namespace {
constexpr const char* Fight = "fight";  // in Player::more
}

Begun Begun::Of(const Player& player) {
  Begun begun;
  Read(player.more[Fight], begun);
  return begun;
}

void Begun::For(Game& game, const Room& room) {
  const auto people =
      static_cast<int>(std::ranges::count_if(room.seats, [](const Seat& seat) { return seat.gid > 0; }));
  for (const Seat& seat : room.seats) {
    Player* const player = game.host.state.ById(seat.gid);
    if (!player) continue;
    player->more.Set(Fight, Write(Begun{room.number, room.style, room.map, people, seat.loc % 2 == 1, Now()}));
    player->hasBegun = true;
    player->lastResult = 0;
    game.host.state.Save(*player);
  }
}

void Begun::First(Game& game, Player& player) {
  // Room -1 is what IsFirst looks for; 0 would say that there is no fight.
  constexpr int Harbour = 201;
  player.more.Set(Fight, Write(Begun{-1, static_cast<int>(FightStyle::占地), Harbour, 1, true, Now()}));
  game.host.state.Save(player);
}

// The rule can only lower the 20 seconds: a rule of 12 gives 12, one of 300 still gives 20.
bool Begun::HasLasted(const Game& game) const {
  constexpr double Shortest = 20, Longest = 3600;  // seconds
  const Rule* const length = game.host.rules.Find("fight");
  const double passed = static_cast<double>(Now() - at) / 1000;
  return passed >= (length ? std::min(length->Number(), Shortest) : Shortest) && passed < Longest;
}

void Begun::Forget(Player& player) { player.more.Remove(Fight); }

Json ResultText(bool won, int left, int right, const std::string& figures) {
  return Json::Of(
      {{"tp", CmdRoom::Settlement}, {"iswin", won ? 1 : 0}, {"cnt1", left}, {"cnt2", right}, {"results", figures}});
}

Purse::Pushes Settle(Game& game, Player& player, const FightReport& report, int left, int right,
                     const std::string& figures) {
  constexpr int Gold = 1, Experience = 200, BestGets = 5;  // a fifth more
  Purse purse(game, player);
  const bool twice = DoubleExperience();
  const CardBonus cards = UseCards(purse, report);
  // Percentages add up before they are applied: cards of 50 in a doubled hour give 200 * 250 / 100
  // = 500.
  const int experience = Experience * (100 + cards.experience + (twice ? 100 : 0)) / 100;
  int gold = PayOf(player, report);
  // The fifth comes first and the cards' share is taken of the sum: 100 becomes 120, and with 10
  // percent 132.
  if (report.won && report.best) gold += gold / BestGets;
  gold += gold * cards.gold / 100;
  purse.Experience(experience);
  purse.Social("copper", player.social["copper"].Int() + gold);
  purse.Count("add", "1", gold);
  AfterFight::Tell(purse, report);
  std::string finds;
  // Gold among the finds is added to the figure shown, anything else is listed behind it: 132 gold
  // with finds of 20 gold and three of item 7 reads "1,152;7,3".
  for (const RewardShowData& found : purse.Gained())
    found.ItemId == Gold ? void(gold += found.ItemNum) : void(finds += Format(";{},{}", found.ItemId, found.ItemNum));
  player.settlement = ResultText(report.won, left, right, figures)
                          .Set("gexp", experience)
                          .Set("rewards", Format("{},{}{}", Gold, gold, finds))
                          .Set("addItemIds", cards.counted)
                          .Set("expadd", twice ? "2,1" : "")  // by an event, all of it once more
                          .Set("coinsadd", "");
  purse.Push(12, player.settlement);
  Begun::Forget(player);
  return purse.KeepForLater();
}

}  // namespace host
