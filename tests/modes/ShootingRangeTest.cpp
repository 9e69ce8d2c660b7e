// The shop's door leads to the shooting range, where one tries every weapon.
#include "core/EventHandlerManager.h"
#include "data/Item.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/monsters/MonstersManager.h"
#include "fight/skills/BaseSkill.h"
#include "modes/ShootingRange.h"
#include "tests/fight/FightFixture.h"
#include "ui/Screens.h"

namespace {

// Opens the shooting range from the shop's screen and tries what happens there when weapons
// change: targets fall and return, the player keeps his place, and skills may be cut short.
// Changes go through EventHandlerManager::RaiseWeaponChange, and their results are read from
// Player() and the shared GameCache. Both tests end with LeaveFight and wait until the main player
// is gone.
class ShootingRangeTest : public FightTest {
 protected:
  // The weapon is chosen before the screen opens. If the fight doesn't start within 120 s, the
  // failed ASSERT keeps the test's body from running.
  void SetUp() override {
    FightTest::SetUp();
    GameCache::GameUserInfo->roleInfo->WeaponId = 10001;
    Screens::Open("ShootingRange");
    ASSERT_TRUE(RunUntil([] { return ScenesManager::IsGameRun(); }, 120));
  }
};

TEST_F(ShootingRangeTest, TargetsFallAndComeBack) {
  EXPECT_EQ(GameCache::playerDic.size(), 1u);
  std::vector<Ref<MonsterCtrl>> balloons;
  for (const Ref<MonsterCtrl>& target : MonstersManager::MonsterList)
    if (target->Object().Get<BallonEnemyCtrl>()) balloons.push_back(target);
  ASSERT_GT(balloons.size(), 1u);
  const Ref<MonsterCtrl> first = balloons[0], second = balloons[1];
  const auto hit = [](const Ref<MonsterCtrl>& target) {
    target->BeHitWithBasicInfo(*Player().PlayerInfo);
    target->Hurt(-12.5f);
  };
  hit(first);
  RunSeconds(3);
  hit(second);
  EXPECT_TRUE(first->IsDead() && second->IsDead());
  RunSeconds(2);
  // The first has been down for 5 s and the second for 2 s. As the first still lay there after 3
  // s, a balloon returns between 3 and 5 s after its fall.
  EXPECT_TRUE(!first->IsDead() && second->IsDead());

  // Another weapon in the same place, and the balloons are back.
  constexpr int Other = 10005;
  const Vec3 place = Player().Position();
  EventHandlerManager::RaiseWeaponChange(Other);
  // No frame has run since the change, so the balloons must be back at once.
  EXPECT_FALSE(second->IsDead());
  RunSeconds(1);
  EXPECT_EQ(Player().PlayerInfo->weaponID, Other);
  EXPECT_LT(glm::distance(Player().Position(), place), 0.1f);
  EXPECT_EQ(GameCache::playerDic.size(), 1u);
  // The first one's time doesn't end twice.
  hit(second);
  // The second fell at 3 s and again at 6 s. A countdown left from the first fall would end
  // between 6 and 8 s and raise it during this wait.
  RunSeconds(3);
  EXPECT_TRUE(second->IsDead());

  // Who has fallen comes back with the one that he chose meanwhile.
  Player().DoNormalDie(0, 0, 0, 0);
  RunSeconds(1);
  // He is down when he chooses, so the weapon is checked after the stick is back.
  EventHandlerManager::RaiseWeaponChange(10001);
  const Ref<SceneObject> stick = FightBaseUI::BInstance->UIFight->Object();
  EXPECT_FALSE(stick->Active());
  EXPECT_TRUE(RunUntil([&] { return stick->Active(); }));
  EXPECT_EQ(Player().PlayerInfo->weaponID, 10001);
  GameCache::LeaveFight();
  EXPECT_TRUE(RunUntil([] { return !GameCache::MainPlayer(); }, 30));
}

TEST_F(ShootingRangeTest, AWeaponMayGoWhileItsSkillRuns) {
  std::set<int> skills;
  for (const Item& weapon : GameCache::Items) {
    // One weapon for each SkillID2 is enough. The test for weapons stands first, so that another
    // item can't claim a skill number.
    if (!weapon.Is(TbItemSubType1::武器) || !skills.insert(weapon.SkillID2).second) continue;
    SCOPED_TRACE(weapon.Name);
    EventHandlerManager::RaiseWeaponChange(weapon.ID);
    RunSeconds(0.5);
    PlayerInfo& own = *Player().PlayerInfo;
    EXPECT_FALSE(own.IsCloudNotDoAct());
    EXPECT_TRUE(FightBaseUI::BInstance->UIFight->Object().Active());
    // Full energy and a full bomb, so that neither the throw nor the skill fails for want of them.
    own.Energy.Add(own.Energy.Max);
    own.BombFillAmount = 1;
    Player().attackSkill->UserSkillStart();
    RunSeconds(0.3);
    Player().attackSkill->UserSkillEnd();
    FightBaseUI::BInstance->ThrowButtonClick();
    RunSeconds(0.3);
    FightBaseUI::BInstance->ActivtSkill();
    RunSeconds(0.7);
  }
  EventHandlerManager::RaiseWeaponChange(10001);
  RunSeconds(10);  // what lies there bursts
  GameCache::LeaveFight();
  EXPECT_TRUE(RunUntil([] { return !GameCache::MainPlayer(); }, 30));
}

}  // namespace
