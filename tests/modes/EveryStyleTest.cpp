// Every kind of fight between two sides that a room offers is played by robots until somebody has won by what it is
// about.
#include "data/GameDelegateMgr.h"
#include "data/MapRows.h"
#include "data/RoomInfo.h"
#include "engine/net/game_object.h"
#include "engine/physics/colliders.h"
#include "fight/fighter/RobotBehaviorManager.h"
#include "fight/flow/IMode.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/FightingUI.h"
#include "fight/settlement/DLDFinishUI2.h"
#include "fight/settlement/FightResult12.h"
#include "modes/CenterTowerManager.h"
#include "modes/FightingUITowerOp.h"
#include "modes/TowerListManager.h"
#include "modes/TowerTest.h"
#include "tests/fight/FightFixture.h"

namespace {

// Has robots play each style that Offered returns, then takes a closer look at the cannon of one
// of them. Offered keeps the styles that have a menu entry and don't start at once, and each
// becomes a test of its own. Fixture and tests set style, seats and map in RoomInfo before Enter.
// After that the first test watches fighters and score, while the cannon's two tests work on
// CenterTowerManager and TowerListManager with the robots stopped, so that nothing else fires or
// boards.
std::vector<int> Offered() {
  std::vector<int> styles;
  for (const FightRules& rules : FightRules::All())
    if (rules.menu && rules.start != FightRules::Start::AtOnce) styles.push_back(static_cast<int>(rules.style));
  return styles;
}

class EveryStyle : public FightTest, public testing::WithParamInterface<int> {
 protected:
  void SetUp() override {
    FightTest::SetUp();
    RoomInfo& room = *GameCache::RoomInfo;
    room.SetMFightStyle(static_cast<FightStyle>(GetParam()));
    for (int seat = 5; seat <= 6; ++seat) AddSeat(seat);
    // The parameter is both the number of the style and the Type of its maps. If several rows fit,
    // the last one wins; if none does, the fixture's own map stays.
    for (const GameMap& row : GameCache::Map)
      if (row.Type == GetParam() && row.MapSID == 1) room.mapId = map = row.ID;
  }
  static bool HasBegun() {
    const RoomInfo& room = *GameCache::RoomInfo;
    // A drawn score counts as not begun, even 1 to 1. A brawl is judged by kills instead: one by
    // anybody is enough.
    if (!room.IsDaLuanDouMode()) return room.LeftScore != room.RightScore;
    return std::ranges::any_of(GameCache::playerDic,
                               [](const auto& entry) { return entry.second->PlayerInfo->PKill > 0; });
  }
};

TEST_P(EveryStyle, IsPlayedToItsEnd) {
  Enter();
  std::map<int, float> walked;
  std::map<int, Vec3> place;
  for (const auto& [id, fighter] : GameCache::playerDic) place[id] = fighter->Position();
  // Adds up the straight way between places one second apart, so somebody who runs in a circle
  // gets less than he really walked. exchange returns the old place while it stores the new one.
  for (int second = 0; second < 25 && ScenesManager::IsGameRun(); ++second) {
    RunSeconds(1);
    for (const auto& [id, fighter] : GameCache::playerDic)
      walked[id] += glm::distance(std::exchange(place[id], fighter->Position()), fighter->Position());
  }
  // The player is left out, as nobody moves him.
  for (const auto& [id, way] : walked)
    if (id != Own) EXPECT_GT(way, 15) << "robot " << id << " stands idle";
  ASSERT_TRUE(RunUntil(HasBegun, 120)) << "nobody gets anywhere";

  // Styles that count up have no clock to run down, so the end is called for directly. For the
  // others the clock is cut short, unless the fight is already over.
  if (GameCache::RoomInfo->Rules().countsUp)
    FightingUI::Instance->FinishFight();  // as somebody has won: no clock ends it
  else if (ScenesManager::IsGameRun())
    Fight::EndIn(11);
  ASSERT_TRUE(RunUntil([] { return ScenesManager::SGameStaue() == GameStaue::结束; }, 60));
  EXPECT_TRUE(HasBegun() || GameCache::RoomInfo->LeftScore > 0)
      << "the score is gone";  // the others may have caught up
  // Stands in for the server's settlement. Which of the two result windows opens depends on the
  // style, so either will do.
  GameDelegateMgr::CallSettlementCallBack(Json::Of({{"tp", 11}, {"iswin", 1}, {"cnt1", 1}, {"cnt2", 0}}));
  EXPECT_TRUE(RunUntil([] { return DLDFinishUI2::Instance || FightResult12::Instance; }, 60));
  TakeLog();
}
// The list is made while tests are registered, before any fixture is set up, so Offered can't rely
// on tables that a fixture loads.
INSTANTIATE_TEST_SUITE_P(, EveryStyle, testing::ValuesIn(Offered()),
                         [](const auto& style) { return std::to_string(style.param); });

// With the buttons that players have.
TEST_F(FightTest, APlayerFiresTheCannon) {
  GameCache::RoomInfo->SetMFightStyle(FightStyle::推塔);
  GameCache::RoomInfo->mapId = map = 501;
  Enter();
  StopRobots();
  const CenterTowerManager& cannon = *CenterTowerManager::Instance;
  TowerListManager& towers = *TowerListManager::Instance;
  // Remembered before the cannon is boarded, to compare with what it turns to and to measure the
  // damage on the same tower.
  const Ref<Tower> target = towers.Next(0);
  towers.CoreOf(1).Energy = BaseCore::Full;
  Player().mCharactrerController->Teleport(cannon.Position() + Vec3(4, 0.2f, 0));
  auto& energy = Player().PlayerInfo->Energy;
  // Filled up so that any use of it by boarding would show.
  energy.Cur = energy.Max;
  RunSeconds(0.5);
  ASSERT_TRUE(Press(FightingUI::Instance->Object().GetBelow<FightingUITowerOp>()->SitButton->Object()));
  RunSeconds(2);
  ASSERT_EQ(cannon.sitUserLoc, 1);
  EXPECT_EQ(energy.Cur, energy.Max) << "his ultimate is still to come";
  ASSERT_EQ(cannon.turnToMonsterLoc, target->myHomeLoc);
  ASSERT_TRUE(Press(FightingUI::Instance->UIFight->Object()));
  // An opponent hangs before the tower.
  PlayerControllerManager& enemy = *GameCache::GetPlayerPCM(-2);
  // Six units from the tower's middle towards the gun, which is in the line of fire. One unit
  // lower, because a fighter's position is at his feet and the shot should meet his body.
  const Vec3 middle = target->Position() + Up * 2.0f,
             before = middle + Normalise(cannon.Gun->Position() - middle) * 6.0f - Up;
  EXPECT_TRUE(RunUntil(
      [&] {
        // Put back at every look, or he would fall out of the line. Once dead he is left alone.
        if (!enemy.PlayerInfo->Hp->IsDie()) enemy.mCharactrerController->Teleport(before);
        return target->Left() < 0.6f;
      },
      20))
      << "half a tower for a shot";
  // Together with the wait above this pins one shot to between 0.4 and 0.6 of a tower, so the
  // second shot further down has to finish it.
  EXPECT_GE(target->Left(), 0.4f);
  EXPECT_EQ(enemy.PlayerInfo->AttackID(), Own) << "who fires it hits him";
  EXPECT_TRUE(RunUntil([&] { return cannon.sitUserLoc == 0 && Player().PlayerInfo->IsCanMove(); }, 20));

  // Developers do it from wherever they are.
  towers.Object().Add<TowerTest>();
  towers.CoreOf(1).Energy = BaseCore::Full;
  // Twenty units off, where the first time he stood at four.
  Player().mCharactrerController->Teleport(cannon.Position() + Vec3(20, 0.2f, 0));
  RunFrames(2);
  EXPECT_TRUE(Press("Canvas/Towers/操作炮塔 --》》》"));
  RunSeconds(1);
  EXPECT_EQ(cannon.sitUserLoc, 1);
  EXPECT_TRUE(Press("Canvas/Towers/操作炮塔中 --》》》 攻击"));
  EXPECT_TRUE(RunUntil([&] { return target->IsDead(); }, 20));

  // A server may tell of a shot and of who sits there next in one answer.
  towers.CoreOf(1).Energy = BaseCore::Full;
  const auto answer = [](const GameObject& told) { IMode::Instance->ProcessTowerCannonData(told); };
  answer(GameObject().Put("sitUserLoc", uint8_t{1}));
  const auto at = static_cast<uint8_t>(cannon.turnToMonsterLoc);
  // The shot empties the seat, and the same answer fills it with 3. If the shot were dealt with
  // last, the newcomer would be lost.
  answer(GameObject().Put("isAttack", true).Put("attackToMonsterLoc", at).Put("sitUserLoc", uint8_t{3}));
  EXPECT_EQ(cannon.sitUserLoc, 3);
  TakeLog();
}

// Over a network, two may board it in the same moment.
TEST_F(FightTest, TheCannonCarriesOneOfTwo) {
  RoomInfo& room = *GameCache::RoomInfo;
  room.SetMFightStyle(FightStyle::推塔);
  for (const GameMap& row : GameCache::Map)
    if (row.Type == static_cast<int>(FightStyle::推塔) && row.MapSID == 1) room.mapId = map = row.ID;
  Enter();
  StopRobots();
  RunSeconds(1);
  CenterTowerManager& cannon = *CenterTowerManager::Instance;
  TowerListManager& towers = *TowerListManager::Instance;
  // Both sides can pay, so energy doesn't decide who gets the seat.
  for (const int side : {0, 1}) towers.CoreOf(side).Energy = 1000;
  towers.setIsSit(true);
  ASSERT_EQ(cannon.sitUserLoc, 1);
  // The host names somebody else right after the player sat down. This early it is ignored; the
  // same news a good second later puts him off, and he can move again.
  cannon.Hear(2);
  EXPECT_EQ(cannon.sitUserLoc, 1) << "it may not be known there yet";
  RunSeconds(1.1);
  EXPECT_FALSE(Player().PlayerInfo->IsCanMove());
  cannon.Hear(2);
  RunFrames(2);
  EXPECT_TRUE(Player().PlayerInfo->IsCanMove());

  // A robot fires it, whoever is around.
  GameCache::GetPlayerPCM(-2)->Object().SetPosition(cannon.Position() + cannon.Object().ForwardAxis() * 5.0f);
  // Robots have the negative of their seat as id, so seat 3 is fighter -3. Only his behaviour is
  // switched on again, while the opponent placed before the cannon stays still.
  CenterTowerManager::Ask(3, CenterTowerManager::Step::Board);
  GameCache::GetPlayerPCM(-3)->robotBehaviorManager->SetEnabled(true);
  // A shot uses up the energy, so the fall from 1000 to below 10 shows that he fired.
  EXPECT_TRUE(RunUntil([&] { return towers.CoreOf(1).Energy < 10; }, 30));
  TakeLog();
}

}  // namespace
