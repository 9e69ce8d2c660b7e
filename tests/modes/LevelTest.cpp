// Levels against monsters: each can be passed, and lost.
#include "data/MapRows.h"
#include "data/RoomInfo.h"
#include "data/Skill.h"
#include "engine/physics/colliders.h"
#include "fight/flow/ReviveActiva.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/FightingUI.h"
#include "fight/link/MonsterMessageManager.h"
#include "fight/monsters/MonstersManager.h"
#include "fight/skills/SkillMessage.h"
#include "modes/Boss.h"
#include "modes/EnemyMachineGunSkill.h"
#include "modes/GeniusEnemyCtrl.h"
#include "modes/GoldEnemyCtrl.h"
#include "modes/LevelController.h"
#include "modes/PVEFightLose.h"
#include "tests/fight/FightFixture.h"

namespace {

// Plays the levels against monsters, with the map's id as parameter. SetUp only prepares the room
// for a single player; entering is left to the tests or to a derived fixture, so that a seat can
// still be added before. Each derived fixture is instantiated for the one map that has the waves
// or objects it needs, and the tests of LevelTest aren't repeated for it. Progress is read from
// LevelController and MonstersManager, the outcome from RoomInfo: LeftScore 1 for a level passed,
// RightScore 1 for one lost.
class LevelTest : public FightTest, public testing::WithParamInterface<int> {
 protected:
  void SetUp() override {
    FightTest::SetUp();
    RoomInfo& room = *GameCache::RoomInfo;
    room.SetMFightStyle(FightStyle::闯关);
    room.RoomUserList.resize(1);
    room.mapId = map = GetParam();
  }
  static void GoTo(Vec3 place) { Player().mCharactrerController->Teleport(place + Up * 0.1f); }
  // Returns the first one in the list, or null if the level has none.
  static Ref<GeniusEnemyCtrl> Creature() {
    for (const Ref<MonsterCtrl>& monster : MonstersManager::MonsterList)
      if (auto* const creature = dynamic_cast<GeniusEnemyCtrl*>(monster.Get())) return creature;
    return nullptr;
  }
  // First tells the monster who hits it, then takes the health. Hurt expects a change, so damage
  // is negative.
  static void Hit(MonsterCtrl& monster) {
    monster.BeHitWithBasicInfo(*Player().PlayerInfo);
    monster.Hurt(-50);
  }
};

TEST_P(LevelTest, IsPassedByWhoBeatsTheGuardsAndReachesTheCreature) {
  Enter();
  const Ref<GeniusEnemyCtrl> creature = Creature();
  ASSERT_TRUE(creature);
  // Reaching the creature alone must not be enough: with guards left, the level goes on.
  GoTo(creature->Position());
  RunSeconds(1);
  EXPECT_EQ(LevelController::Instance->state, LevelController::State::Runs) << "the guards are there yet";
  // He stands among the guards for up to a minute and would otherwise die before they do.
  Player().PlayerInfo->IsInvincible = true;
  ASSERT_TRUE(RunUntil(
      [&] {
        for (const Ref<MonsterCtrl>& monster : MonstersManager::Targets())
          if (monster->IsGuard()) Hit(*monster);
        // Repeated at every look, so that he is at the creature when the last guard falls,
        // wherever he was pushed.
        GoTo(creature->Position());
        return !ScenesManager::IsGameRun();
      },
      60));
  EXPECT_EQ(GameCache::RoomInfo->LeftScore, 1);
  EXPECT_TRUE(RunUntil([] { return MonstersManager::GoldCount > 0; }, 5)) << "what they dropped is on its way";
  TakeLog();
}

TEST_P(LevelTest, IsLostWithTheLastLife) {
  Enter();
  const std::vector<Ref<MonsterCtrl>> monsters = MonstersManager::Targets();
  DeedMessage gone;  // who was away hears of it
  // A monster travels as its distance from MinMonsterID, which has to fit into 16 bits.
  gone.numbers = {IMode::HitsMonster, static_cast<int16_t>(monsters[0]->UserId - GameCache::MinMonsterID), 0, true};
  // Written and read back, so the message also passes through its form on the wire before it is
  // obeyed.
  const auto heard = MonsterMessageManager::Read(*MonsterMessageManager::Write(1, gone));
  IMode::HearOf(*Player().PlayerInfo, dynamic_cast<DeedMessage&>(*heard).numbers);
  RunFrames(2);
  EXPECT_EQ(MonstersManager::Targets().size(), monsters.size() - 1);
  // With three lives the display must say 3, 2, 1. Only a death that leaves a life is followed by
  // a revival, so after the last one nothing of that kind is waited for.
  for (int life = LevelController::Instance->lives; life > 0; --life) {
    EXPECT_EQ(FightingUI::Instance->ReliveChange(), life);
    Player().SendDieToSelf(0, 0);
    if (life > 1)
      ASSERT_TRUE(RunUntil([] { return !Player().PlayerInfo->Hp->IsDie() && !Player().PlayerInfo->Hp->IsReliving(); }));
    if (life > 1) EXPECT_LT(glm::distance(Player().Position(), ReviveActiva::Point->Position()), 4);
    if (life > 1) EXPECT_TRUE(Player().PlayerInfo->IsInvincible) << "he can't move yet, and guards stand around";
  }
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(PVEFightLose::Instance); }));
  ASSERT_TRUE(RunUntil([] { return !ScenesManager::IsGameRun(); }));
  EXPECT_EQ(GameCache::RoomInfo->RightScore, 1);
  TakeLog();
}

// Of the first level. Nobody else is there any more.
class LastWaveTest : public LevelTest {
 protected:
  void SetUp() override {
    LevelTest::SetUp();
    Enter();
    const std::vector<Ref<SceneObject>>& waves = LevelController::Instance->waves;
    // Clears every wave but the last, which then has to become active by itself. The boss sits on
    // that wave's own object.
    for (const Ref<SceneObject>& wave : waves) {
      if (wave == waves.back()) break;
      for (const Ref<MonsterCtrl>& guard : wave->AllBelow<MonsterCtrl>()) guard->Vanish();
    }
    ASSERT_TRUE(RunUntil([&] { return waves.back()->Active(); }, 10));
    boss = waves.back()->Get<Boss>();
    ASSERT_TRUE(boss);
    RunFrames(2);
  }
  // Any guard still among the targets, or null once all are gone, which is how the test sees the
  // others give up.
  static Ref<MonsterCtrl> Guard() {
    for (const Ref<MonsterCtrl>& monster : MonstersManager::Targets())
      if (monster->IsGuard()) return monster;
    return nullptr;
  }
  Ref<Boss> boss;
};

TEST_P(LastWaveTest, StrikesWhoStaysAndCallsHelpUntilItsHeadFalls) {
  const Vec3 place = Player().Position();
  const float health = Player().PlayerInfo->Hp->Cur();
  // The strike is centred one unit to his right, so the way out leads left and its x is negative.
  LevelController::TellStrike(place + Right);
  EXPECT_LT(boss->WayOut(place)->x, 0);
  RunSeconds(1);
  EXPECT_EQ(Player().PlayerInfo->Hp->Cur(), health) << "he has time to go";
  ASSERT_TRUE(RunUntil([&] { return Player().PlayerInfo->Hp->Cur() < health; }, 2));

  for (const Ref<SceneObject>& group : boss->helpers) EXPECT_FALSE(group->ActiveSelf());
  // Losing 40 percent of its health calls the first group but not yet the second. The next blow
  // takes the full maximum, more than the 60 percent left, so the head surely falls.
  boss->head->Hurt(-boss->head->Hp->Max * 0.4f);
  RunFrames(2);
  EXPECT_TRUE(boss->helpers[0]->ActiveSelf());
  EXPECT_FALSE(boss->helpers[1]->ActiveSelf());
  boss->head->Hurt(-boss->head->Hp->Max);
  EXPECT_TRUE(RunUntil([] { return !Guard(); }, 5)) << "the others give up";
  EXPECT_TRUE(RunUntil([] { return LevelController::Instance->IsClear(); }, 2));
  TakeLog();
}
INSTANTIATE_TEST_SUITE_P(, LastWaveTest, testing::Values(401));

// Of the guild's level, each alone with the player. Whether they have a fighter's body or fly, they find him, hit him,
// and fall to his shots, and none is among the fighters.
class EnemyTest : public LevelTest {};
TEST_P(EnemyTest, FindsThePlayerAndHurtsHim) {
  Enter();
  const std::vector<Ref<SceneObject>>& waves = LevelController::Instance->waves;
  for (const Ref<MonsterCtrl>& guard : waves.front()->AllBelow<MonsterCtrl>()) guard->Object().SetActive(false);
  // A copy, because the enemies are destroyed one after another below and the wave's own list may
  // change with them.
  const std::vector<Ref<SceneObject>> enemies(waves[3]->Children().begin(), waves[3]->Children().end());
  // Switched off before their wave is switched on, so that none wakes until its turn comes.
  for (const Ref<SceneObject>& enemy : enemies) enemy->SetActive(false);
  waves[3]->SetActive(true);
  ASSERT_EQ(enemies.size(), 4);
  for (const Ref<SceneObject>& object : enemies) {
    SCOPED_TRACE(object->Name());
    object->SetActive(true);
    GoTo({33, 0, 0});  // some have to come nearer
    HpUtil& health = *Player().PlayerInfo->Hp;
    // Filled up again for each enemy, so that any loss seen afterwards is the work of this one.
    health.ReliveHp();
    EXPECT_TRUE(RunUntil([&] { return health.Cur() < health.Max; }, 20));
    EXPECT_EQ(GameCache::playerDic.size(), 1);
    MonsterCtrl& enemy = *object->Get<MonsterCtrl>();
    const float left = enemy.Left();
    Hit(enemy);
    EXPECT_LT(enemy.Left(), left);
    enemy.Hurt(-enemy.Hp->Max);
    EXPECT_TRUE(RunUntil([&] { return !object; }, 5));
  }
  TakeLog();
}
TEST_P(EnemyTest, ItsGatlingHitsWhoStandsInItsBack) {
  constexpr int Gun = 6006;
  Enter();
  // Changes the loaded table, so every later use of this skill in the process sees it too.
  Skill::GetHeroSkillByID(Gun)->SkillEnum = static_cast<int>(SkillEnums::GVEGatling);
  MonsterCtrl& robot = *MonstersManager::Targets().front();
  const Vec3 chest = Player().Position() + Up;
  // The direction runs from the player to the robot, so it looks away from him and he is at its
  // back. The shot must then start a hundredth of a unit from his chest, as one from the muzzle
  // would miss him.
  robot.Object().SetRotation(LookRotation(robot.Position() - chest));
  EXPECT_NEAR(glm::distance(GatlingGunRobotSkill::StartOf(robot, chest), chest), 0.01f, 0.001f);
  const float health = Player().PlayerInfo->Hp->Cur();
  EnemyMachineGunSkill::MonsterFire(robot, Gun, {.from = Up * 500.0f, .to = chest});
  EXPECT_TRUE(RunUntil([&] { return Player().PlayerInfo->Hp->Cur() < health - 1; }, 1));
}
INSTANTIATE_TEST_SUITE_P(, EnemyTest, testing::Values(409));

// Of the islands.
class BigRockTest : public LevelTest {};
TEST_P(BigRockTest, CarriesWhoDivesThroughTheNet) {
  Enter();
  const Ref<SceneObject> level = LevelController::Instance->Object();
  const Ref<SceneObject> rock = level->Find("BigRock"), net = level->Find("Net");
  for (const bool dives : {false, true}) {
    // Waits for the same stretch of the rock's way in both rounds, so that only the dive differs.
    ASSERT_TRUE(RunUntil([&] { return rock->Position().x < 23.2f; }, 20));
    GoTo(rock->Position() + Up * 0.5f);
    if (dives) Player().AddChangeModeMsgToCache();
    // In the round without a dive the wait must run out: for six seconds he may not get past the
    // net.
    EXPECT_EQ(RunUntil([&] { return Player().Position().x > net->Position().x + 1; }, 6), dives);
  }
}
TEST_P(BigRockTest, HasOneKeyForAll) {
  // Added before Enter, as SetUp left only the player. The friend is then found as fighter -3.
  AddSeat(3);
  Enter();
  const Ref<SceneObject> key = LevelController::Instance->Object().Find("Key");
  LevelController::Find(*GameCache::GetPlayerPCM(-3)->PlayerInfo, Treasure::钥匙, key->Position());
  // The key disappears for everybody, but the player's own count must stay at 0.
  EXPECT_TRUE(RunUntil([&] { return !key; }, 2));
  EXPECT_EQ(MonstersManager::GoldKeyCount, 0) << "it is the friend's";
}
INSTANTIATE_TEST_SUITE_P(, BigRockTest, testing::Values(404));

std::vector<int> Maps() { return {401, 402, 403, 404, 409}; }
// The test's name ends in the map's id, so a single level can be run by name.
INSTANTIATE_TEST_SUITE_P(, LevelTest, testing::ValuesIn(Maps()),
                         [](const auto& map) { return std::to_string(map.param); });

}  // namespace
