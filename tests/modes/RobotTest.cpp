/*
 * Runs fights between the player and seven robots and checks from outside what the robots do: how
 * far they walk, whether they paint, hide to refill, die, return and find their opponents. The
 * fixtures add the seats, but a test that needs a fight enters it itself, because the room, the
 * weapon or the behaviour tree has to be chosen before that. Between the checks RunSeconds,
 * RunFrames and RunUntil let the fight go on, so a test changes one thing, waits, and then looks
 * at positions, ink and health. Taking the log is the last step of each test.
 */
#include "core/SettingUtil.h"
#include "data/ActivityRows.h"
#include "data/MapRows.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "engine/base/clock.h"
#include "engine/behaviour/tasks.h"
#include "engine/behaviour/tree.h"
#include "engine/nav/nav.h"
#include "engine/physics/colliders.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/model/AnimatorController.h"
#include "modes/ItemBattleController.h"
#include "modes/PopBattleController.h"
#include "modes/robots/AICache.h"
#include "modes/robots/BehaviorTree.h"
#include "modes/robots/PlayerAI.h"
#include "modes/robots/RobotActor.h"
#include "tests/fight/FightFixture.h"

namespace {

// The player and seven robots.
class RobotTest : public FightTest {
 protected:
  void SetUp() override {
    FightTest::SetUp();
    for (int seat = 5; seat <= 8; ++seat) AddSeat(seat);
  }
  // Robots are kept under the negative of their seat, so seat 5 has the key -5. The result is
  // dereferenced unchecked: call this only once the fight has been entered.
  static PlayerControllerManager& Robot(int seat) { return *GameCache::GetPlayerPCM(-seat); }
  static RobotActor& Brain(int seat) { return *Robot(seat).Get<RobotActor>(); }
  // How far a robot walks meanwhile.
  float Walk(int seat, float seconds) {
    // This is the straight distance between the two ends, so a robot that walks in a circle seems
    // to have hardly moved.
    const Vec3 start = Robot(seat).Position();
    RunSeconds(seconds);
    return glm::distance(Robot(seat).Position(), start);
  }
};

TEST_F(RobotTest, TheyGoToTheOpponentsAndPaintTheWay) {
  Enter();
  std::map<int, Vec3> start;
  for (const auto& [id, fighter] : GameCache::playerDic) start[id] = fighter->Position();
  RunSeconds(7);
  for (int seat = 2; seat <= 8; ++seat) {
    EXPECT_GT(glm::distance(Robot(seat).Position(), start[-seat]), 8) << seat;
    EXPECT_GT(Robot(seat).PlayerInfo->AddMoScroe, 0) << seat;
  }
  TakeLog();
}

TEST_F(RobotTest, OneWithoutInkHidesUntilItHasSomeAgain) {
  Enter();
  RunSeconds(1);
  PlayerInfo& info = *Robot(3).PlayerInfo;
  info.Ink.Cur = 20;
  // The change of form is the sign of both decisions: it dives as 墨鱼 because the ink is low, and
  // stands up as 人形 only when the ink has risen to 85 or more, not as soon as it passes the 20 it
  // began with.
  ASSERT_TRUE(RunUntil([&] { return info.Form() == SelfMode::墨鱼; }));
  EXPECT_TRUE(Brain(3).IsInkStatic());
  ASSERT_TRUE(RunUntil([&] { return info.Form() == SelfMode::人形; }));
  EXPECT_GE(info.Ink.Cur, 85);
  EXPECT_GT(Walk(3, 3), 3) << "and goes on";
  TakeLog();
}

TEST_F(RobotTest, ItComesBackAfterItsDeath) {
  Enter();
  RunSeconds(3);
  Robot(5).SendDieToSelf(-2, 0);
  // Death counts at once, without a frame in between. After that the body may not drift for two
  // seconds, and it has eight more to come back.
  EXPECT_TRUE(Robot(5).PlayerInfo->Hp->IsDie());
  EXPECT_LT(Walk(5, 2), 0.1f);
  EXPECT_TRUE(RunUntil([&] { return !Robot(5).PlayerInfo->Hp->IsDie(); }, 8));
  // Taken in the moment of its return, so the next wait shows that it leaves the place where it
  // came back.
  const Vec3 pad = Robot(5).Position();
  EXPECT_TRUE(RunUntil([&] { return glm::distance(Robot(5).Position(), pad) > 3; }, 10));
  TakeLog();
}

// Its opponents stand on their pads.
TEST_F(RobotTest, TheOlderBrainChasesShootsRefillsAndReturns) {
  Enter();
  StopRobots();
  PlayerControllerManager& robot = Robot(2);
  // The usual tree goes first, or two brains would steer the same robot.
  robot.robotBehaviorManager->RemoveBehaviorTree();
  const Ref<PlayerAI> brain = robot.Object().Add<PlayerAI>();
  EXPECT_FALSE(brain->GetTarget(1000)) << "it knows nobody yet";
  brain->AddHostilityList();
  // Even a reach of 1000 found nobody while this list was empty. Of the eight fighters four are
  // opponents.
  EXPECT_EQ(brain->TargetList.size(), 4);
  robot.Object().SetPosition({-20, 0, 3.6f});
  ASSERT_TRUE(RunUntil([&] { return brain->GetTarget(10) != nullptr; }, 10));
  EXPECT_GT(robot.PlayerInfo->AddMoScroe, 0);
  // Empty ink has to switch the brain from shooting to refilling. The two parts exclude each
  // other, and shooting comes back only with more than 0.3 of the ink.
  robot.PlayerInfo->Ink.Cur = 0;
  ASSERT_TRUE(RunUntil([&] { return brain->AiHuiMo->Enabled(); }, 5));
  EXPECT_FALSE(brain->AiFire->Enabled());
  ASSERT_TRUE(RunUntil([&] { return brain->AiFire->Enabled(); }, 10));
  EXPECT_GT(robot.PlayerInfo->Ink.GetProportion(), 0.3f);
  robot.SendDieToSelf(-2, 0);
  EXPECT_FALSE(brain->AiMove->Enabled());
  EXPECT_TRUE(RunUntil([&] { return brain->AiMove->Enabled(); }, 10));
  // The component has to be gone right away, as no frame runs before the next line asks for it.
  brain->DestroyAI();
  EXPECT_FALSE(robot.Get<PlayerAI>());
  TakeLog();
}

TEST_F(RobotTest, AnotherClientTakesOneOverAndGivesItBack) {
  Enter();
  RunSeconds(1);
  RoomUserInfo& seat = *Robot(4).PlayerInfo->ORoomUserInfo;
  seat.SetController(99);
  // Exactly 0 and not merely little: while another client controls the seat, this one may not move
  // the robot at all. Controller 7 hands it back.
  EXPECT_EQ(Walk(4, 2), 0);
  seat.SetController(7);
  EXPECT_GT(Walk(4, 2), 3);
  TakeLog();
}

// Two floors with a gap between them.
TEST_F(RobotTest, ItJumpsWhereTheWayHasAGap) {
  Enter();
  for (int seat = 3; seat <= 8; ++seat) Brain(seat).DisableBehaviorTree();
  // The floors reach from x -22 to -10 and from -7 to 5, which leaves a gap of 3. Corners 0 to 3
  // belong to the first and 4 to 7 to the second, and no triangle uses corners of both.
  std::vector<Vec3> corners;
  for (const float left : {-22.0f, -7.0f})
    for (const Vec3& corner : {Vec3(0, 0, -5), Vec3(0, 0, 5), Vec3(12, 0, 5), Vec3(12, 0, -5)})
      corners.push_back(Vec3(left, 0, 0) + corner);
  const std::vector<uint32_t> floors{0, 1, 2, 0, 2, 3, 4, 5, 6, 4, 6, 7};
  // The two points at the end join the floors: they lie 0.6 inside each edge, at -10.6 and -6.4.
  // The mesh replaces the one in use, so this has to follow Enter.
  Nav::SetMesh(NavMesh::Load(NavMesh::Bake(corners, floors, {}, {{{-10.6f, 0, 0}, {-6.4f, 0, 0}}})));
  Player().Object().SetPosition({0, 0, 0});
  Robot(2).Object().SetPosition({-17, 0, 0});
  float highest = 0;
  // The condition also serves as a probe and notes the greatest height whenever it is asked. It
  // ends at x -6, which is past the edge at -7 and past the landing point at -6.4.
  ASSERT_TRUE(RunUntil([&] {
    highest = std::max(highest, Robot(2).Position().y);
    return Robot(2).Position().x > -6;
  }));
  EXPECT_GT(highest, 0.3f);
  RunFrames(2);
  EXPECT_FALSE(Robot(2).AnimatorController->IsJumping());
  TakeLog();
}

// Both would wait for ever, were each as near as it wants to be.
TEST_F(RobotTest, ItLooksForWhomAWallHides) {
  Enter();
  for (int seat = 3; seat <= 8; ++seat) Brain(seat).DisableBehaviorTree();
  const Vec3 middle = *Nav::Sample({10, 0, 0}, 10);
  // He and the robot stand 2.2 to either side of the middle, 4.4 apart, with a wall 0.5 thick
  // between them. That is near enough to have a target, yet IsInRange has to stay false.
  Player().mCharactrerController->Teleport(middle + Vec3(0, 0.1f, 2.2f));
  Robot(2).Object().SetPosition(middle - Vec3(0, 0, 2.2f));
  const Ref<SceneObject> wall = SceneObject::Make("Wall");
  wall->SetLayer(SettingUtil::floorObjectLayer);
  wall->Add<BoxCollider>()->SetSize({2, 6, 0.5f});
  wall->SetPosition(middle);
  ASSERT_TRUE(RunUntil([] { return Brain(2).HasTarget(); }));
  EXPECT_FALSE(Brain(2).IsInRange());
  const auto sees = [] { return Brain(2).HasTarget() && Brain(2).IsInRange(); };
  // Running out of time ends the wait as well, so its result tells nothing and the next line asks
  // again.
  RunUntil([&, end = Time::Now() + 10] { return sees() || Time::Now() > end; });
  EXPECT_TRUE(sees());
  TakeLog();
}

// A roller alone, in fights about balloons and boxes: it neither rolls over the one nor stops short of the other.
class RollerTest : public RobotTest, public testing::WithParamInterface<int> {};
TEST_P(RollerTest, GetsWhatTheFightIsAbout) {
  constexpr int Roller = 12001;
  RoomInfo& room = *GameCache::RoomInfo;
  room.SetMFightStyle(static_cast<FightStyle>(GetParam()));
  // The map has to belong to the same style as the room. Both the room and the fixture get its
  // number, before Enter uses them.
  for (const GameMap& row : GameCache::Map)
    if (row.Type == GetParam() && row.MapSID == 1) room.mapId = map = row.ID;
  // The list counts from 0, so this is the one whom Robot(2) returns. The skills are taken anew
  // because the weapon has just been changed.
  RoomUserInfo& seat = *room.RoomUserList[1];
  seat.UserEquips.WeaponID = Roller;
  seat.TakeWeaponSkills();
  Enter();
  Player().PlayerInfo->SetBaseInOrOut(true);  // only watches, and is left alone
  for (int other = 3; other <= 8; ++other) {
    Brain(other).DisableBehaviorTree();
    Robot(other).PlayerInfo->SetBaseInOrOut(true);
  }
  // Which controller exists tells the two fights apart. One asks for a score above 1, the other
  // for a box that held a buff and no longer stands; an empty box doesn't count.
  const auto has = [] {
    if (ItemBattleController::Instance) return ItemBattleController::Instance->GetPlayerScore(*Robot(2).PlayerInfo) > 1;
    return std::ranges::any_of(PopBattleController::Instance->Object().AllBelow<PopController>(),
                               [](const Ref<PopController>& box) { return box->buffID && !box->Stands(); });
  };
  RunUntil([&, end = Time::Now() + 45] { return has() || Time::Now() > end; });
  EXPECT_TRUE(has());
  TakeLog();
}
// The style goes into the name as a number, because googletest takes only ASCII letters, digits
// and underscores there.
INSTANTIATE_TEST_SUITE_P(, RollerTest,
                         testing::Values(static_cast<int>(FightStyle::抢气球), static_cast<int>(FightStyle::道具战)),
                         [](const auto& style) { return std::to_string(style.param); });

// The same robots, led by the tree of the bundle.
class TreeRobotTest : public RobotTest {
 protected:
  // Flag and tree are set here, before a test enters the fight. They live in GameCache, which
  // outlasts the fixture, so TearDown has to take both back or later tests would run with them.
  void SetUp() override {
    constexpr const char* Tree = "BehaviorAIMoveAttack";
    RobotTest::SetUp();
    GameCache::isBehaviorTree = true;
    const auto trees = Bundle::Open(Files::Shipped() + "/ExternalBehavior/ExternalBehavior.rs");
    GameCache::externalBehavior[Tree] = trees->Load<TreeAsset>(Tree);
  }
  void TearDown() override {
    GameCache::isBehaviorTree = false;
    GameCache::externalBehavior.clear();
    RobotTest::TearDown();
  }
};

TEST_F(TreeRobotTest, TheyPaintTheirWayFightAndComeBack) {
  Enter();
  std::map<int, Vec3> start;
  for (const auto& [id, fighter] : GameCache::playerDic) start[id] = fighter->Position();
  RunSeconds(10);
  for (int seat = 2; seat <= 8; ++seat) {
    EXPECT_GT(glm::distance(Robot(seat).Position(), start[-seat]), 8) << seat;
    EXPECT_GT(Robot(seat).PlayerInfo->AddMoScroe, 0) << seat;
  }
  // Counts the kills of both sides together; more than 1 means that at least two fighters fell.
  const auto kills = [] {
    int sum = 0;
    for (const auto& [id, fighter] : GameCache::playerDic) sum += fighter->PlayerInfo->PKill;
    return sum;
  };
  ASSERT_TRUE(RunUntil([&] { return kills() > 1; }, 60));
  const HpUtil& hp = *Robot(5).PlayerInfo->Hp;
  // The fight may have killed this robot already, so the test waits until it is neither dead nor
  // reviving before it kills it itself.
  ASSERT_TRUE(RunUntil([&] { return !hp.IsDie() && !hp.IsReliving(); }, 20));
  Robot(5).SendDieToSelf(-2, 0);
  EXPECT_LT(Walk(5, 2), 0.1f);
  EXPECT_TRUE(RunUntil([&] { return !Robot(5).PlayerInfo->Hp->IsDie(); }, 8));
  const Vec3 pad = Robot(5).Position();
  EXPECT_TRUE(RunUntil([&] { return glm::distance(Robot(5).Position(), pad) > 8; }, 10)) << "and sets out again";
  TakeLog();
}

TEST_F(TreeRobotTest, OneWithoutInkHidesUntilItHasSomeAgain) {
  Enter();
  RunSeconds(3);
  PlayerInfo& info = *Robot(3).PlayerInfo;
  info.Ink.Cur = 5;
  ASSERT_TRUE(RunUntil([&] { return info.Form() == SelfMode::墨鱼; }, 20));
  Robot(3).AddChangeModeMsgToCache();  // as who is helped up
  // It was put back on its feet with little ink. Half a second later the tree must have sent it
  // down again, and only then does the wait for a refill mean anything.
  RunSeconds(0.5);
  EXPECT_EQ(info.Form(), SelfMode::墨鱼) << "and dives again";
  ASSERT_TRUE(RunUntil([&] { return info.Form() == SelfMode::人形; }, 20));
  EXPECT_GT(info.Ink.Cur, 50);
  TakeLog();
}

TEST_F(TreeRobotTest, OneThatWasThrownOffItsWaysIsSetDownNearerToHome) {
  Enter();
  RunSeconds(6);
  PlayerControllerManager& robot = Robot(5);
  const Vec3 before = robot.Position(), home = robot.rpcPlayerManager->Getfuhuodian();
  robot.Object().SetPosition(before + Up * 8.0f);
  RunFrames(3);
  // It comes down a twentieth of the way from its old place to its home: with 40 metres between
  // them, 2 metres nearer.
  EXPECT_NEAR(glm::distance(robot.Position(), glm::mix(before, home, 0.05f)), 0, 0.3f);
  TakeLog();
}

TEST_F(TreeRobotTest, OneThatIsDroppedAmongOpponentsLandsAndWalksOn) {
  Enter();
  RunSeconds(1);
  GameCache::externalBehavior["Drop"] =
      TreeAsset::Parse("<tree><sequence><BtAOnNavMechCollect/><BtAPatrol/></sequence></tree>", "Drop");
  Robot(5).Get<BehaviorTree>()->ChangeExternBehavior("Drop");
  RunFrames(3);
  // Measured after three frames, when the new tree has begun. From there it sinks between 1.5 and
  // 2.5 in 1.2 seconds, and then has to walk.
  const float high = Robot(5).Position().y;
  RunSeconds(1.2f);
  EXPECT_NEAR(high - Robot(5).Position().y, 2, 0.5f);
  EXPECT_GT(Walk(5, 3), 3);
  TakeLog();
}

TEST_F(RobotTest, TheServersSettingsTuneThem) {
  const auto set = [](int id, const char* text) { GameCache::Config.Add({.ID = id, .context = text}); };
  set(17, "35");
  set(24, "2.9");
  set(26, "60");
  set(27, "near");
  set(35, "1,50,10,80,1,3;2,30,5,90,0,2");
  // Turns the rows set above into numbers: 35 is a percentage and becomes 0.35, while 2.9 loses
  // its fraction and becomes 2 instead of being rounded. The last row is cut at the semicolon into
  // two records.
  AICache::InitAiCache();
  EXPECT_FLOAT_EQ(AICache::diveInkThreshold, 0.35f);
  EXPECT_EQ(AICache::randomShootTimeInPatrol, 2);
  EXPECT_EQ(AICache::perceptionDistance, 60);
  EXPECT_EQ(AICache::scopeOfAlert, 60);
  EXPECT_EQ(AICache::absoluteAttackDistance, 5) << "one that can't be read changes nothing";
  ASSERT_EQ(AICache::robotsAttenParaList.size(), 2);
  EXPECT_TRUE(AICache::robotsAttenParaList[0].isCanMoveAttack);
  EXPECT_EQ(AICache::robotsAttenParaList[1].inkChargeTime, 2);
  // One message, as just one of the five values can't be read as a number.
  EXPECT_EQ(TakeLog().size(), 1);
}

}  // namespace
