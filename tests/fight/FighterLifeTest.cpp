/*
 * Runs one death and return through a whole fight, once for the player and once for a robot. The
 * fighter is killed, and as soon as his life reaches Returns he is killed again after a chosen
 * delay. The second death must run its full wait and bring him back to fighting, with nothing left
 * over from the first.
 */
#include "engine/base/clock.h"
#include "fight/fighter/FighterLife.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/hud/FightBaseUI.h"
#include "tests/fight/FightFixture.h"
#include "ui/UIWrapper.h"

namespace {

// Who: the player or a robot; how many seconds after he came to his pad he is beaten again.
class ReturnTest : public FightTest, public testing::WithParamInterface<std::tuple<int, double>> {};

TEST_P(ReturnTest, WhoFallsDuringItWaitsAndReturnsAgain) {
  // Counted from the second fall: UntilPad is 4.95 s and Back is 8.45 s.
  constexpr double Wait = 5.5, UntilPad = 0.9 * Wait, Back = UntilPad + 3.5;
  Enter();
  StopRobots();
  PlayerControllerManager& fighter = *GameCache::GetPlayerPCM(std::get<0>(GetParam()));
  const auto isAt = [&](FighterLife::State state) { return fighter.life->Now() == state; };
  fighter.SendDieToSelf(-2, -2);
  ASSERT_TRUE(RunUntil([&] { return isAt(FighterLife::State::Returns); }));
  RunSeconds(std::get<1>(GetParam()));
  const double fell = Time::Now();
  fighter.SendDieToSelf(-2, -2);
  RunSeconds(UntilPad - 0.2);
  EXPECT_TRUE(isAt(FighterLife::State::Dead));
  // 4.75 s have run since the fall, so about 5.5 - 4.75 = 0.75 s of the wait should remain.
  EXPECT_NEAR(fighter.PlayerInfo->fTime, Wait - UntilPad + 0.2, 0.1);
  if (fighter.PlayerInfo->IsMain())
    EXPECT_FALSE(FightBaseUI::BInstance->UIChange->Object().Active()) << "nobody fights while he is dead";
  ASSERT_TRUE(RunUntil([&] { return isAt(FighterLife::State::Fights); }, 10));
  // Fights may come early; this runs on to 8.55 s after the fall, when he must also be able to
  // move.
  RunSeconds(fell + Back + 0.1 - Time::Now());
  EXPECT_TRUE(isAt(FighterLife::State::Fights));
  EXPECT_TRUE(fighter.PlayerInfo->IsCanMove());
  if (fighter.PlayerInfo->IsMain()) EXPECT_TRUE(FightBaseUI::BInstance->UIChange->Object().Active());
  EXPECT_EQ(RPCPlayerManager::ReliveCountGroup0 + RPCPlayerManager::ReliveCountGroup1, 0) << "the pad is calm";
  TakeLog();
}
INSTANTIATE_TEST_SUITE_P(, ReturnTest, testing::Combine(testing::Values(7, -2), testing::Values(0.2, 2.4)),
                         [](const auto& one) {
                           return Format("{}{}", std::get<0>(one.param) > 0 ? "Player" : "Robot",
                                         std::get<1>(one.param) < 2 ? "BelowHisPad" : "OnHisPad");
                         });

}  // namespace
