// What moves in maps, and takes people along.
#include "core/SettingUtil.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "engine/physics/colliders.h"
#include "fight/flow/ReviveActiva.h"
#include "fight/flow/ScenesManager.h"
#include "fight/monsters/MonstersManager.h"
#include "fight/paint/PaintColorController.h"
#include "fight/skills/BaseSkill.h"
#include "figures/ClothesController.h"
#include "modes/ClockMover.h"
#include "modes/MapTables.h"
#include "modes/MonsterSymboManager.h"
#include "modes/NewerTrainMonsterManager.h"
#include "modes/PVEGuideUI.h"
#include "modes/ShieldsCtrl.h"
#include "tests/fight/FightFixture.h"

namespace {

// Checks what trains, slides, stairs, machines and monsters do by their effects on the player, on
// the ground or on themselves. Where a map is needed, EnterMap comes first: it starts the fight
// and stops the robots, and then GoTo sets the player on the spot to be tried. RunSeconds lets
// time pass up to a fixed moment, while RunUntil waits for a condition and gives it a deadline.
// Monsters are loaded through callbacks, which place them and mostly hold the checks as well.
class SceneryTest : public FightTest {
 protected:
  // The id is set before Enter(), so that the fight starts on that map. For Yard the mapId in
  // RoomInfo stays as it is.
  void EnterMap(int id) {
    map = id;
    if (id != Yard) GameCache::RoomInfo->mapId = id;
    Enter();
    StopRobots();
  }
  static void GoTo(Vec3 place) { Player().mCharactrerController->Teleport(place); }
};

TEST_F(SceneryTest, TrainsKeepToTheClock) {
  const Ref<SceneObject> object = SceneObject::Make("Ferry");
  ClockMover& ferry = *object->Add<ClockMover>();
  ferry.Duration = 25;
  // The way out and the way back take 25 s each. At 30 s the return is 5 s old, so the share is 1
  // - 5/25 = 0.8. At 60 s a new round of 50 s is 10 s old: 10/25 = 0.4.
  for (const auto& [seconds, share] : {std::pair(0.0f, 0.0f), {10, 0.4f}, {30, 0.8f}, {60, 0.4f}})
    EXPECT_NEAR(ferry.ShareOfWay(seconds), share, 0.001f) << seconds;
  ferry.startsOver = true;
  ferry.rest = 5;
  // A round is now 5 s of rest and 25 s of way, with no return. 15 s gives (15 - 5)/25 = 0.4, 33 s
  // lies 3 s into the second rest, and 45 s is again 15 s into a round.
  for (const auto& [seconds, share] : {std::pair(4.0f, 0.0f), {15, 0.4f}, {33, 0.0f}, {45, 0.4f}})
    EXPECT_NEAR(ferry.ShareOfWay(seconds), share, 0.001f) << seconds;
}

TEST_F(SceneryTest, TheTrainStopsForNobody) {
  EnterMap(202);
  GoTo({0, 0.1f, 22.6f});
  RunSeconds(20);
  // He has to live through the first 20 s; otherwise a place that kills by itself would pass for a
  // train.
  EXPECT_FALSE(Player().PlayerInfo->Hp->IsDie());
  EXPECT_TRUE(RunUntil([] { return Player().PlayerInfo->Hp->IsDie(); }, 12));
}

TEST_F(SceneryTest, JellyThrowsPeopleOntoTheGallery) {
  constexpr float Gallery = 3;
  EnterMap(204);
  GoTo({-17.4f, 1.2f, 12.3f});
  EXPECT_TRUE(RunUntil([] { return Player().Position().y > Gallery + 0.5f; }, 3));
}

TEST_F(SceneryTest, ASlideLeadsFromTheRoofToTheSquare) {
  constexpr int Ponytail = 20015;
  EnterMap(203);
  Player().ClothController->ChangeTire(Ponytail);
  // Looks the hair controller up at each call instead of holding on to one.
  const auto hair = [] { return Player().mHairController()->animator->State(); };
  GoTo({3.2f, 8.7f, -1});
  ASSERT_TRUE(RunUntil([] { return Player().PlayerInfo->IsSliding; }, 2));
  RunSeconds(0.3);
  EXPECT_EQ(hair(), AnimName("Slide"));
  ASSERT_TRUE(RunUntil([] { return !Player().PlayerInfo->IsSliding; }, 6));
  RunSeconds(1);
  EXPECT_NE(hair(), AnimName("Slide"));
  // From 8.7 up at x = 3.2 he must get down below 1 and beyond x = 18, so a slide that drops him
  // halfway fails.
  EXPECT_LT(Player().Position().y, 1);
  EXPECT_GT(Player().Position().x, 18);
  EXPECT_TRUE(Player().PlayerInfo->IsCanMove());
}

TEST_F(SceneryTest, MovingStairsLeadToTheTerrace) {
  EnterMap(531);
  GoTo({-22.6f, 0.4f, 0});
  EXPECT_TRUE(RunUntil([] { return Player().Position().y > 1.95f; }, 5));
  RunSeconds(2);
  // Two seconds after reaching the top he must have been carried on, from x = -22.6 to beyond -28.
  EXPECT_LT(Player().Position().x, -28) << "they throw him back";
}

TEST_F(SceneryTest, RobotEnemiesThrowGrenades) {
  EnterMap(Yard);
  GoTo({-20, 0.1f, 0});  // bases protect people
  ScenesManager::GetNewGameObject("Model/Monsters/monster_robot.rs", [this](Ref<SceneObject> robot) {
    constexpr float Away = 7;
    MonsterCtrl& enemy = *robot->GetBelow<MonsterCtrl>();
    const Vec3 place = Player().Position();
    robot->Place(place + Forward * Away, LookRotation(-Forward));
    RunFrames(2);
    // With the component off, the grenade fired by hand below is the one attack that can cost Hp.
    enemy.SetEnabled(false);  // it does nothing else
    const float whole = Player().PlayerInfo->Hp->Cur();
    // The vector points from the robot to the player and is 5 long, 2 less than the distance
    // between them.
    enemy.FireSpecialTarget(-Forward * (Away - 2));
    EXPECT_TRUE(RunUntil([&] { return Player().PlayerInfo->Hp->Cur() < whole - 10; }, 2.5f));
    EXPECT_FALSE(enemy.IsDead()) << "it burst in its own hand";
  });
}

TEST_F(SceneryTest, WhoRunsIntoPeopleHurtsThem) {
  EnterMap(Yard);
  GoTo({-20, 0.1f, 0});
  ScenesManager::GetNewGameObject("Model/Monsters/Monster_ExplosiveHank.rs", [this](Ref<SceneObject> hank) {
    hank->Place(Player().Position() + Forward * 6.0f, LookRotation(-Forward));
    const Ref<MonsterCtrl> monster = hank->GetBelow<MonsterCtrl>();
    RunSeconds(5);
    EXPECT_LT(Player().PlayerInfo->Hp->Cur(), 90);
    // The Ref was taken while the monster lived and turns false once it is destroyed, so this asks
    // for more than its death.
    EXPECT_FALSE(monster) << "nothing is left of it";
  });
}

TEST_F(SceneryTest, ADogLicksInkAway) {
  EnterMap(Yard);
  ScenesManager::GetNewGameObject("Model/Monsters/Monster_Sweeper.rs", [this](Ref<SceneObject> dog) {
    const Vec3 place = Player().Position() + Forward * 6.0f;
    dog->SetPosition(place);
    // Casts down onto the floor 3 in front of the dog, 9 in front of the player. The ink goes to
    // this same point, and its colour is read there.
    const auto below = [&] { return Physics::Ray(place + Forward * 3.0f + Up, -Up, 5, SettingUtil::floorRayLayer); };
    const auto isBare = [&] { return PaintColorController::PixelsAt(below())[0].isNonColor(); };
    PaintColorController::Instance->DefaultPaintColor(*UVTools::GetUV(below()), {255, 0, 0, 255}, below().Object(), 2);
    // Proves that the ink has landed. Without this the wait for a bare floor could succeed at
    // once.
    EXPECT_FALSE(isBare());
    EXPECT_TRUE(RunUntil(isBare, 10));
  });
}

TEST_F(SceneryTest, MonstersOfAnotherClientTurnTheShortWay) {
  struct Follower : MonsterCtrl {
    // Replaces the monster's own frame with GoAsTold alone, so nothing but the told place and
    // angle moves it.
    void OnFrame() override { GoAsTold(); }
  };
  EnterMap(Yard);
  const Ref<SceneObject> monster = SceneObject::Make("Monster");
  monster->SetEulerDegrees({0, 350, 0});
  monster->Add<Follower>()->SetPlace({0, 0, 1}, 10);
  RunSeconds(0.05f);
  // From 350 to 10 degrees the short way is 20 degrees through 0, where z stays at or above cos 10
  // = 0.985. The long way leads through 180, where z is negative.
  EXPECT_GT(monster->ForwardAxis().z, 0.98f) << "past 0 degrees";
  RunSeconds(0.1f);
  EXPECT_NEAR(monster->EulerDegrees().y, 10, 0.1f);
  RunSeconds(1);
  EXPECT_LT(glm::distance(monster->Position(), Vec3(0, 0, 1)), 0.05f);
  monster->Destroy();
}

TEST_F(SceneryTest, SixEnemiesComeOutOfTwoDoors) {
  EnterMap(Yard);
  const Ref<SceneObject> place = SceneObject::Make("Doors");
  place->SetPosition({0, -7.12f, 0});
  NewerTrainMonsterManager& doors = *place->Add<NewerTrainMonsterManager>();
  for (const float side : {-3.0f, 3.0f}) {
    // The callback has to run before this call returns: it holds side by reference, and
    // CreateEnemy below needs both entries in Monsters.
    ScenesManager::GetNewGameObject("Model/Monsters/Monster_HuoLongGuo.rs", [&](Ref<SceneObject> made) {
      const Ref<SceneObject> monster = made->GetBelow<MonsterCtrl>()->Object();
      monster->SetParent(place);
      monster->SetPosition({side, -2, 12});
      monster->SetActive(false);
      doors.Monsters.push_back(monster);
    });
  }
  int told = -1;
  // Added before CreateEnemy, so no count is missed. The -1 in told would show that nothing was
  // reported.
  doors.Killed.Add(doors, [&](int count) { told = count; });
  doors.CreateEnemy();
  EXPECT_TRUE(RunUntil(
      [&] {
        // Runs whenever the condition is asked, so whoever has come out since the last time dies
        // too and the next ones can follow.
        for (const Ref<MonsterCtrl>& monster : MonstersManager::Targets()) monster->SetHurt(-500, true);
        return doors.IsComplete();
      },
      20));
  RunSeconds(3);
  // Two entries in Monsters make six kills, so they are used more than once. The 3 s before this
  // would reveal a latecomer.
  EXPECT_EQ(told, 6);
  EXPECT_TRUE(MonstersManager::Targets().empty());
}

// Also where another client decides what it does.
TEST_F(SceneryTest, SignsShowWhatAMonsterIsUpTo) {
  EnterMap(Yard);
  ScenesManager::GetNewGameObject("Model/Monsters/Monster_Squid.rs", [this](Ref<SceneObject> made) {
    const Ref<MonsterCtrl> monster = made->GetBelow<MonsterCtrl>();
    const Ref<MonsterSymboManager> signs = made->GetBelow<MonsterSymboManager>();
    // The monster can't change its own statue now, so the signs must follow the field as it is set
    // here.
    monster->SetEnabled(false);
    for (const auto& [statue, asks, alarms] : {std::tuple(MonsterStatue::战斗, false, true),
                                               {MonsterStatue::战斗等待, true, false},
                                               {MonsterStatue::回置, false, false}}) {
      monster->monsterStatue = statue;
      RunSeconds(0.1);
      EXPECT_EQ(signs->WenHao->ActiveSelf(), asks);
      EXPECT_EQ(signs->GanTanHao->ActiveSelf(), alarms);
      RunSeconds(1.5);
    }
  });
}

// The islands of a level: each machine leads on, and the guide tells how.
class IslandsTest : public SceneryTest {
 protected:
  // The style and the single user are set before EnterMap starts the fight.
  void SetUp() override {
    FightTest::SetUp();
    GameCache::DataAssetBundle = Bundle::Open(Files::Shipped() + "/Data/Data.rs");
    GameCache::RoomInfo->SetMFightStyle(FightStyle::闯关);
    GameCache::RoomInfo->RoomUserList.resize(1);
    EnterMap(404);
  }
  // MonsterList may hold empty Refs, which are skipped. A missing name throws, so callers get a
  // reference that is valid.
  static MonsterCtrl& Find(std::string_view name) {
    for (const Ref<MonsterCtrl>& monster : MonstersManager::MonsterList)
      if (monster && monster->Name() == name) return *monster;
    throw std::runtime_error("no such machine");
  }
  // Names the player as the one who hits before the damage is done, unlike a bare SetHurt.
  static void Hit(std::string_view name) {
    Find(name).BeHitWithBasicInfo(*Player().PlayerInfo);
    Find(name).Hurt(-5);
  }
};

TEST_F(IslandsTest, AFanBlowsPeopleOverTheWater) {
  GoTo(Find("Fan").Position() + Up * 0.5f);
  EXPECT_TRUE(RunUntil([] { return static_cast<bool>(PVEGuideUI::Instance); }, 8)) << "nobody explains it";
  for (int i = 0; i < 8; ++i) {
    Hit("Fan");
    RunSeconds(0.3);
  }
  // Eight hits 0.3 s apart have 2.4 s to bring him across.
  EXPECT_GT(Player().Position().x, -31.6f);
}

TEST_F(IslandsTest, ABoxStandsUntilSomebodySaysThatItBroke) {
  const Ref<MonsterCtrl> chest = Find("Chest");
  // These three take 15 together and leave the chest standing, yet the one Hit of 5 below breaks
  // it: the way of the damage decides, not its sum.
  for (int i = 0; i < 3; ++i) chest->SetHurt(-5);
  RunSeconds(0.1);
  ASSERT_TRUE(chest);
  Hit("Chest");
  RunSeconds(0.1);
  EXPECT_FALSE(chest);
}

TEST_F(IslandsTest, ABoardCracksBeforeItBursts) {
  auto& board = dynamic_cast<ShieldsCtrl&>(Find("Board"));
  // The crack depends on the Hp before a hit. With a Max of 100 this one finds 100 and leaves 50
  // without a crack; the next finds 50 and makes it.
  board.SetHurt(-board.Hp->Max / 2);
  EXPECT_FALSE(board.liewenObj) << "it was whole when this hit came";
  board.SetHurt(-1);
  ASSERT_TRUE(board.liewenObj);
  EXPECT_TRUE(board.liewenObj->Active());
  // True as second argument bursts the board although nearly half of its Hp is left. It is
  // switched off, not destroyed, so board can still be asked.
  board.SetHurt(-1, true);
  EXPECT_FALSE(board.Object().Active());
}

// Who stands on it just fires on.
TEST_F(IslandsTest, ASpongeLiftsPeopleOverAWall) {
  constexpr float Wall = 3.6f, Jump = 1;
  GoTo(Find("Sponge").Position() + Up);
  RunSeconds(0.5);
  BaseSkill& gun = *Player().attackSkill;
  gun.UserSkillStart();
  EXPECT_TRUE(RunUntil(
      [&] {
        gun.UserSkill();
        // He needn't stand above the wall: with a jump of 1, a height over 2.6 is enough for 3.6.
        return Player().Position().y + Jump > Wall;
      },
      10));
}

TEST_F(IslandsTest, WhereThePadThrowsPeopleTheyComeBack) {
  const Ref<SceneObject> landing = SceneObject::FindPath("Programs/Monster05/Things/Level/Landing");
  ASSERT_TRUE(landing);
  // Teleports straight to the landing, so the move of the revival point is tried without the
  // flight.
  GoTo(landing->Position());
  RunSeconds(0.3);
  EXPECT_LT(glm::distance(ReviveActiva::Point->Position(), landing->Position()), 2);
}

}  // namespace
