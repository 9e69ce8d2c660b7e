// What levels and built maps stand up for people to shoot at and to ride on.
#include "engine/assets/bundle.h"
#include "engine/physics/colliders.h"
#include "fight/camera/FlyController.h"
#include "fight/flow/ScenesManager.h"
#include "fight/monsters/MonstersManager.h"
#include "modes/MapTables.h"
#include "tests/fight/FightFixture.h"

namespace {

// Each test starts in an entered fight whose robots have been stopped, so what moves afterwards is
// the placed thing or the player. Place is called after that, since it measures from where the
// player stands.
class MapTables : public FightTest {
 protected:
  void SetUp() override {
    FightTest::SetUp();
    Enter();
    StopRobots();
  }
  // Beside the player.
  template <class T>
  Ref<T> Place(const std::string& name, Vec3 aside = Vec3(6, 0, 0)) {
    const Ref<SceneObject> object = SceneObject::Copy(*BuiltIn::Load<SceneObject>("MapItems/" + name));
    object->SetPosition(Player().Position() + aside);
    RunFrames(1);
    return object->GetBelow<T>();
  }
  static void Hit(MonsterCtrl& thing) {
    thing.BeHitWithBasicInfo(*Player().PlayerInfo);
    thing.Hurt(-5);
  }
};

TEST_F(MapTables, HitsMoveThem) {
  const Ref<FanTable> fan = Place<FanTable>("FanTable");
  const Vec3 home = fan->Position();
  fan->InitProperty(0, 4, 2);
  Hit(*fan);
  RunSeconds(1.5);
  EXPECT_GT(glm::distance(fan->Position(), home), 3);
  // The look at 1.5 seconds catches it away from home; 9.5 seconds after the hit it has to be
  // back.
  RunSeconds(8);
  EXPECT_LT(glm::distance(fan->Position(), home), 0.1f);

  const Ref<SpongeTable> sponge = Place<SpongeTable>("SpongeTable", {0, 0, 8});
  sponge->InitProperty(3, 2, 2);
  Hit(*sponge);
  Hit(*sponge);
  // Two hits make it 3 high. At three seconds it has sunk to 2 and at nine its step is 0, so the
  // next hit has to count as the first, not the third.
  RunSeconds(1);
  EXPECT_NEAR(sponge->Object().LocalScale().y, 3, 0.01f);
  RunSeconds(2);
  EXPECT_NEAR(sponge->Object().LocalScale().y, 2, 0.01f);
  RunSeconds(6);
  EXPECT_EQ(sponge->ScaleStep(), 0);
  Hit(*sponge);
  EXPECT_EQ(sponge->ScaleStep(), 1) << "it begins anew";
}

TEST_F(MapTables, WhatIsFullThrowsPeople) {
  const Ref<FlyTable> table = Place<FlyTable>("FlyTable", {4, 0, 0});
  const Ref<SceneObject> there = SceneObject::Make("There");
  there->SetPosition(Player().Position() + Vec3(20, 0, 0));
  table->mFlyTrigger->Get<FlyTrigger>()->nextPoint = there;
  const auto step = [&] { Player().mCharactrerController->Teleport(table->Position() + Up * 0.6f); };
  // Without a hit the table leaves him where he is. After three hits he is set on it again, and
  // the goal is still about 16 away, so only a flight brings him within 4 of it.
  step();
  RunSeconds(1);
  EXPECT_LT(glm::distance(Player().Position(), table->Position()), 3);
  for (int i = 0; i < 3; ++i) Hit(*table);
  step();
  EXPECT_TRUE(RunUntil([&] { return glm::distance(Player().Position(), there->Position()) < 4; }, 10));
}

TEST_F(MapTables, ALockTakesTheKey) {
  const Ref<LockCylinder> lock = Place<LockCylinder>("LockCylinder", {1, 0, 0});
  RunSeconds(1);
  EXPECT_FALSE(lock->IsDead());
  MonstersManager::AddGoldKey(1);
  RunSeconds(0.2);
  EXPECT_TRUE(lock->IsDead());
  EXPECT_EQ(MonstersManager::GoldKeyCount, 0);
  RunSeconds(3);
  EXPECT_FALSE(lock);
}

TEST_F(MapTables, TheBallRollsAfterPeople) {
  constexpr Vec3 OutsideOfItsBase{-20, 0.1f, 0};
  // This comes before Place, which counts from the player: the ball starts near x -15.
  Player().mCharactrerController->Teleport(OutsideOfItsBase);
  const Ref<BallEnemyCtrl> ball = Place<BallEnemyCtrl>("Ball", {5, 0, 0});
  RunSeconds(3);
  EXPECT_TRUE(std::ranges::any_of(GameCache::playerDic,
                                  [](const auto& entry) { return entry.second->PlayerInfo->Hp->IsDie(); }));
  // The Ref turns false once the ball is removed, so that is asked before IsDead.
  EXPECT_TRUE(!ball || ball->IsDead());
}

}  // namespace
