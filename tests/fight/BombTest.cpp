/*
 * Throws grenades, sets down traps and gates and uses special bombs in a running fight, and checks
 * what they do to those around. A test typically enters the fight, gives a fighter a skill by
 * number, fills BombFillAmount or Energy, starts the skill and finds the object it made by its
 * "(Clone)" name. Fighters are then teleported to where the effect must reach them, and the
 * outcome is read from hit points, AttackID, position or whether the object is still active. The
 * charge has to be filled before the skill is started, and time passes only through the Run calls.
 */
#include "core/LiveForEver.h"
#include "core/SettingUtil.h"
#include "data/RoomInfo.h"
#include "engine/physics/colliders.h"
#include "fight/bombs/BaseBombController.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/monsters/MonstersManager.h"
#include "fight/skills/BaseSkill.h"
#include "tests/fight/FightFixture.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/UITool.h"

namespace {

// Gives a predicate for RunUntil; a second pair of brackets asks it at once. It keeps the pointer
// and not the text, so the name has to outlive it, as a string literal does.
std::function<bool()> Shown(const char* name) {
  return [name] { return SceneObject::FindActive(name) != nullptr; };
}

// The grenade that comes with the weapon, at an enemy's feet.
TEST_F(FightPictures, AGrenadeBurstsInInkAndHurts) {
  Enter();
  PlayerInfo& own = *Player().PlayerInfo;
  PlayerControllerManager& enemy = *GameCache::GetPlayerPCM(-2);
  own.BombFillAmount = 1;
  LiveForEver::CameraFlow->SetCameraAngel({0, -60});
  RunSeconds(0.5);
  ASSERT_TRUE(Press(FightBaseUI::BInstance->UIBomb->Object()));
  // The press must spend the charge that was filled above, down to almost nothing.
  EXPECT_LT(own.BombFillAmount, 0.1f);
  RunSeconds(0.2);
  Shoot("grenade_throw");
  ASSERT_TRUE(RunUntil(Shown("bomb_ink(Clone)")));
  // Held from here on, so that the end of the test can still ask whether this grenade has become
  // inactive.
  const Ref<SceneObject> bomb = SceneObject::FindActive("bomb_ink(Clone)");
  RunSeconds(0.3);
  Shoot("grenade_flies");
  RunSeconds(1);
  // The enemy is brought in only when the grenade has landed, 0.8 to its side, so he stands well
  // within the burst.
  enemy.mCharactrerController->Teleport(bomb->Position() + Vec3(0.8f, 0, 0));
  RunFrames(2);
  Shoot("grenade_lies");
  // Taken after the teleport and right before the burst, so that the loss can be put down to the
  // burst alone.
  const float before = enemy.PlayerInfo->Hp->Cur();
  ASSERT_TRUE(RunUntil(Shown("burst_ink(Clone)")));
  RunFrames(3);
  Shoot("grenade_bursts");
  EXPECT_LT(enemy.PlayerInfo->Hp->Cur(), before);
  // AttackID tells who hit him, so the harm has to be credited to the thrower.
  EXPECT_EQ(enemy.PlayerInfo->AttackID(), Own);
  RunSeconds(1);
  Shoot("grenade_ink");
  EXPECT_GT(own.AddMoScroe, 0);
  EXPECT_FALSE(bomb->Active());
  TakeLog();
}

TEST_F(FightTest, WhoThrowsAndHidesHasThrown) {
  Enter();
  Player().PlayerInfo->BombFillAmount = 1;
  Player().grenadeSkill->UserSkillStart();
  // Long enough for the throw to begin and too short for it to end. The change of form that
  // follows must not swallow the grenade.
  RunSeconds(0.07);
  Player().AddChangeModeMsgToCache();
  RunSeconds(0.3);
  EXPECT_TRUE(Shown("bomb_ink(Clone)")());
  TakeLog();
}

// Each kind of grenade, thrown by an ink-fish that changes for it, with an enemy who comes by where it lies.
TEST_F(FightTest, EveryGrenadeFindsItsVictim) {
  Enter();
  StopRobots();
  // The state in lies is the one in which a grenade waits for the enemy to be brought near. The
  // one with pressAgain goes off only on a further press.
  constexpr struct {
    int skill;
    const char* bomb;
    BombState lies;
    bool pressAgain = false;
  } kinds[] = {
      {2001, "bomb_ink(Clone)", BombState::爆炸},          {2002, "bomb_bottle(Clone)", BombState::爆炸},
      {2003, "bomb_sticky(Clone)", BombState::黏墙},       {2004, "bomb_mine(Clone)", BombState::黏墙},
      {2008, "bomb_remote(Clone)", BombState::黏墙, true},
  };
  LiveForEver::CameraFlow->SetCameraAngel({0, -60});
  PlayerControllerManager& enemy = *GameCache::GetPlayerPCM(-2);
  // The raised maximum lets him survive a hit from each kind, and makes room for the 1000 points
  // set in each round.
  enemy.PlayerInfo->Hp->Max = 1000;
  for (const auto& kind : kinds) {
    SCOPED_TRACE(kind.bomb);
    UITool::SetSkillInfo(Player(), kind.skill);
    Player().PlayerInfo->BombFillAmount = 1;
    // Asked for again in each round, because the throw turns him back from ink-fish to human.
    Player().AddChangeModeMsgToCache();
    RunSeconds(1.1);
    ASSERT_EQ(Player().PlayerInfo->Form(), SelfMode::墨鱼);
    Player().grenadeSkill->UserSkillStart();
    ASSERT_TRUE(RunUntil(Shown(kind.bomb)));
    const Ref<BaseBombController> bomb = SceneObject::FindActive(kind.bomb)->Get<BaseBombController>();
    ASSERT_TRUE(RunUntil([&] { return bomb->bombState == kind.lies; }));
    enemy.PlayerInfo->Hp->SetCur(1000);
    // Cleared so that the Own left by the grenade before can't end the wait below at once.
    enemy.PlayerInfo->SetAttackID(0);
    // The enemy is put beside the grenade again at each poll while it lies there, so he stays in
    // reach even if one of them moves. Once the state changes he is left alone.
    EXPECT_TRUE(RunUntil([&] {
      if (bomb->bombState == kind.lies) enemy.mCharactrerController->Teleport(bomb->Position() + Vec3(0.6f, 0, 0));
      if (kind.pressAgain) Player().grenadeSkill->UserSkillStart();
      return enemy.PlayerInfo->AttackID() == Own;
    }));
    // The grenade has to be gone before the next round starts.
    EXPECT_TRUE(RunUntil([&] { return !bomb->Object().Active(); }));
    RunSeconds(1);
  }
  TakeLog();
}

// Half a body's height above a metre to the side.
TEST_F(FightTest, EachBlastFadesInItsWay) {
  Enter();
  StopRobots();
  // All kinds get the same skill row and the same distance, so the harm shows how each class lets
  // its damage fall off: of 80 points ThrowCollider leaves about 60, SonicBombController 70 and
  // DetectionBombController none.
  constexpr struct {
    const char* kind;
    float harm;
  } kinds[] = {
      {"ThrowCollider", 60},      {"KonckPersonBombController", 60}, {"SonicBombController", 70},
      {"FearBombController", 49}, {"BiologicalBombController", 70},  {"DetectionBombController", 0},
      {"SelfBombController", 60}, {"IceBombController", 49},
  };
  // A copy, so the values changed below don't reach the shared table that other skills are made
  // from.
  Skill row = *GameCache::BaseSkills.Find(2001);
  row.CAttackValue = 80;
  row.DamageReduce = 10;
  row.DamageRadius = 3;
  row.AttackDistance = row.Distance = row.FlySpeed = 10;
  PlayerControllerManager& enemy = *GameCache::GetPlayerPCM(-2);
  HpUtil& hp = *enemy.PlayerInfo->Hp;
  const Vec3 place = Player().Position() + Player().Object().ForwardAxis() * 3.0f;
  for (const auto& kind : kinds) {
    SCOPED_TRACE(kind.kind);
    const Ref<SceneObject> made = SceneObject::Make("bomb");
    made->SetLayer(SettingUtil::friendlyEffLayer);
    made->Add<RecoveryTime>();
    made->Add<SphereCollider>()->SetRadius(0.2f);
    // The component is made from its type name, so the name has to be known to FindComponentType.
    // The cast isn't checked at run time: a name in the table must belong to a class derived from
    // BaseBombController.
    auto* const bomb = static_cast<BaseBombController*>(made->AddComponent(*FindComponentType(kind.kind)));
    const auto message = std::make_shared<SkillMessage>();
    // Starts a quarter above the place and aims nine below it, so the bomb goes straight down and
    // bursts there, not further along the way.
    message->StartPos = place + Up * 0.25f;
    message->EndPos = place - Up * 9.0f;
    made->SetPosition(message->StartPos);
    enemy.mCharactrerController->Teleport(place + Vec3(1, 0, 0));
    hp.SetCur(hp.Max);
    bomb->InitWithBombInfo(BulletInfo::GetBulletInfo(Player(), message, row, nullptr), nullptr);
    // The state is asked before anything is reset. Until the bomb is done, each poll heals the
    // enemy and puts him back in place; after that he is left as he is, since healing him once
    // more would wipe out the harm to be measured.
    ASSERT_TRUE(RunUntil([&] {
      if (bomb->bombState == BombState::等待回收) return true;
      enemy.mCharactrerController->Teleport(place + Vec3(1, 0, 0));
      hp.SetCur(hp.Max);
      return false;
    }));
    EXPECT_NEAR(hp.Max - hp.Cur(), kind.harm, 3);
    RunSeconds(0.5);
  }
  TakeLog();
}

TEST_F(FightTest, FreeGrenadesAsLongAsTheEnergyLasts) {
  Enter();
  StopRobots();
  UITool::SetSkillInfo(Player(), 3004);
  // Taken after SetSkillInfo, so that it refers to the skill with the new number and not to the
  // one he had before.
  BaseSkill& skill = *Player().activeSkill;
  // Counts the grenades in use under the key made of the name and the player's colour, so those of
  // the other colour are left out.
  const auto bombs = [] {
    return EffectRecoveryManager::InUse(EffectRecoveryManager::KeyOf("bomb_ink", Player().PlayerInfo->SelfTrueColor()))
        .size();
  };
  PropertyUtil& energy = Player().PlayerInfo->Energy;
  energy.Cur = energy.Max;
  skill.UserSkill();
  RunSeconds(1);
  EXPECT_EQ(bombs(), 0) << "the first press only opens the time";
  EXPECT_LT(energy.Cur, energy.Max);
  // He starts as an ink-fish, and the check of his form below shows that the throws have made him
  // human again.
  Player().AddChangeModeMsgToCache();
  RunSeconds(0.3);
  for (int press = 0; press < 3; ++press) {
    skill.UserSkill();
    RunSeconds(0.5);
  }
  EXPECT_EQ(Player().PlayerInfo->Form(), SelfMode::人形);
  // Three presses half a second apart take 1.5 seconds, so the first grenade must still be in use
  // when the third is thrown.
  EXPECT_EQ(bombs(), 3);
  ASSERT_TRUE(RunUntil([] { return !Player().IsActiveSkillTime(); }));
  // Gives the last grenades time to go. The zero below then says two things: the old ones are
  // back, and this press has thrown none.
  RunSeconds(2);
  skill.UserSkill();
  RunSeconds(0.5);
  EXPECT_EQ(bombs(), 0);
  TakeLog();
}

// An opponent's bomb leaves his hand too, and finds the player.
TEST_F(FightTest, RobotsThrowAtWhomTheySee) {
  Enter();
  StopRobots();
  Player().mCharactrerController->Teleport({-46, 2.1f, -8});  // out of the base, which protects
  PlayerControllerManager& robot = *GameCache::GetPlayerPCM(-2);
  UITool::SetSkillInfo(robot, 2001);
  robot.mCharactrerController->Teleport(Player().Position() + Player().Object().ForwardAxis() * 6.0f);
  robot.PlayerInfo->BombFillAmount = 1;
  RunSeconds(1);
  // A copy of the position, so the later comparison uses the point he was told to aim at, wherever
  // the player is by then.
  const Vec3 aim = Player().Position();
  robot.grenadeSkill->UserSkillStart(aim);
  ASSERT_TRUE(RunUntil(Shown("bomb_ink(Clone)")));
  EXPECT_EQ(robot.PlayerInfo->BombFillAmount, 0);
  // A dot product above 0.9 means he has turned to within about 26 degrees of the target.
  EXPECT_GT(glm::dot(robot.Object().ForwardAxis(), Normalise(aim - robot.Position())), 0.9f);
  Player().PlayerInfo->SetInvicibleDisAppear();
  EXPECT_TRUE(RunUntil([] { return Player().PlayerInfo->AttackID() == -2; }));
  TakeLog();
}

// Shown in the hand while the button is down.
TEST_F(FightTest, AGrenadeWaitsInTheHand) {
  Enter();
  StopRobots();
  // Made by class name with the data of the present grenade skill, but not yet put in its place.
  // SetAction has to name the owner before the skill is used.
  const std::shared_ptr<BaseSkill> skill = BaseSkill::Make("DTSGrenadeSkill", Player().grenadeSkill->Data);
  skill->SetAction(Player());
  skill->UserSkill();
  // A second call must leave the grenade in the hand, not throw it.
  skill->UserSkill();
  RunSeconds(2);
  const Ref<SceneObject> bomb = SceneObject::FindActive("bomb_ink(Clone)");
  ASSERT_TRUE(bomb);
  EXPECT_TRUE(bomb->IsBelow(Player().Object()));
  Player().PlayerInfo->BombFillAmount = 1;
  skill->UserSkillStart();
  RunSeconds(0.5);
  // Half a second after the start it has to be well away from the body, so it has left the hand.
  EXPECT_GT(glm::distance(bomb->Position(), Player().Position()), 2);
  EXPECT_TRUE(RunUntil([&] { return !bomb->Active(); }));

  // Put in the fighter's own place now, so that his change of form reaches this skill and clears
  // the grenade from his hand.
  Player().grenadeSkill = skill;
  skill->UserSkill();
  EXPECT_TRUE(SceneObject::FindActive("bomb_ink(Clone)"));
  Player().AddChangeModeMsgToCache();
  // Asked without running a frame: the grenade must vanish within the call above.
  EXPECT_FALSE(SceneObject::FindActive("bomb_ink(Clone)"));
  TakeLog();
}

// Ultimates that a fighter stands still for.
TEST_F(FightTest, SpecialBombsAreTakenInHandFirst) {
  Enter();
  StopRobots();
  constexpr std::pair<int, const char*> kinds[] = {
      {3009, "bomb_bio(Clone)"}, {3011, "bomb_fear(Clone)"}, {3012, "bomb_stain(Clone)"}, {3013, "bomb_ice(Clone)"}};
  PlayerInfo& own = *Player().PlayerInfo;
  for (const auto& [skill, bomb] : kinds) {
    SCOPED_TRACE(bomb);
    UITool::SetSkillInfo(Player(), skill);
    own.Energy.Cur = own.Energy.Max;
    RunSeconds(1.1);
    Player().activeSkill->UserSkill();
    // Looked up with no time in between, so the bomb has to be in his hand when UserSkill returns.
    const Ref<SceneObject> held = SceneObject::FindActive(bomb);
    ASSERT_TRUE(held);
    EXPECT_TRUE(held->IsBelow(Player().Object()));
    EXPECT_FALSE(own.IsCanMove());
    // The moment he may move again marks the end of the throw, and by then the bomb must no longer
    // hang on him.
    EXPECT_TRUE(RunUntil([&] { return own.IsCanMove(); }));
    EXPECT_FALSE(held->IsBelow(Player().Object()));
    EXPECT_TRUE(RunUntil([&] { return !held->Active(); }));
  }
  TakeLog();
}

TEST_F(FightTest, SmokeCoversTheEyesOfOpponents) {
  Enter();
  StopRobots();
  for (const int thrower : {-3, -2}) {  // the player's side, and the other one
    PlayerControllerManager& robot = *GameCache::GetPlayerPCM(thrower);
    UITool::SetSkillInfo(robot, 2017);
    robot.mCharactrerController->Teleport(Player().Position() + Player().Object().ForwardAxis() * 2.0f);
    robot.Object().LookAt(Player().Position());
    robot.PlayerInfo->BombFillAmount = 1;
    RunSeconds(1.1);
    robot.grenadeSkill->UserSkillStart();
    ASSERT_TRUE(RunUntil(Shown("burst_smoke(Clone)")));
    RunSeconds(0.5);
    // The same smoke is thrown in both rounds, but only that of the opponent, -2, may cover the
    // player's screen.
    EXPECT_EQ(Shown("screen_smoke(Clone)")(), thrower == -2);
    // Both have to be gone before the next round, or the burst of the first thrower would be taken
    // for that of the second.
    EXPECT_TRUE(RunUntil([&] { return !Shown("burst_smoke(Clone)")() && !Shown("screen_smoke(Clone)")(); }));
  }
  TakeLog();
}

// What a fighter sets down, and an enemy who comes by.
TEST_F(FightTest, PlacedThingsLieInWait) {
  Enter();
  StopRobots();
  PlayerControllerManager& enemy = *GameCache::GetPlayerPCM(-2);
  enemy.PlayerInfo->Hp->Max = 1000;
  constexpr std::pair<int, const char*> kinds[] = {{2006, "place_buoy(Clone)"},
                                                   {2009, "place_sprinkler(Clone)"},
                                                   {2010, "place_turret(Clone)"},
                                                   {2011, "place_seamine(Clone)"}};
  LiveForEver::CameraFlow->SetCameraAngel({0, -60});
  // Out of his base, where nothing hurts him.
  enemy.mCharactrerController->Teleport(Player().Position() - Player().Object().ForwardAxis() * 4.0f);
  for (const auto& [skill, name] : kinds) {
    SCOPED_TRACE(name);
    UITool::SetSkillInfo(Player(), skill);
    Player().PlayerInfo->BombFillAmount = 1;
    RunSeconds(1.1);
    Player().grenadeSkill->UserSkillStart();
    ASSERT_TRUE(RunUntil(Shown(name)));
    const Ref<SceneObject> placed = SceneObject::FindActive(name);
    // Time enough to set the thing down. The checks after it want him free to move, and the thing
    // off his hand and at the height of his feet.
    RunSeconds(2.5);
    EXPECT_TRUE(Player().PlayerInfo->IsCanMove());
    EXPECT_FALSE(placed->IsBelow(Player().Object()));
    EXPECT_NEAR(placed->Position().y, Player().Position().y, 0.3f);
    enemy.PlayerInfo->SetAttackID(0);
    enemy.PlayerInfo->Hp->SetCur(1000);
    EXPECT_TRUE(RunUntil([&] {
      // The turret, 2010, shoots, so its enemy stands four away; the others need him close, at
      // 0.9.
      enemy.mCharactrerController->Teleport(placed->Position() + Vec3(skill == 2010 ? 4 : 0.9f, 0, 0));
      return enemy.PlayerInfo->AttackID() == Own;
    }));
    // Sent back before the wait, so that he isn't standing next to the following thing when it is
    // set down.
    enemy.mCharactrerController->Teleport(Player().Position() - Player().Object().ForwardAxis() * 4.0f);
    EXPECT_TRUE(RunUntil([&] { return !placed->Active(); }));
  }
  TakeLog();
}

// Also those of another client, which tells a gate's number when it stands.
TEST_F(FightTest, AThirdGateEndsTheFirst) {
  constexpr int Gate = 2021;
  Enter();
  StopRobots();
  // Gates are looked up by colour and not by owner, so those of a whole side would be counted
  // together. Entries that are null or inactive are passed over.
  const auto standing = [](const PlayerControllerManager& owner) {
    std::vector<Vec3> places;
    for (const Ref<SceneObject>& gate :
         EffectRecoveryManager::InUse(EffectRecoveryManager::KeyOf("place_gate", owner.PlayerInfo->SelfTrueColor())))
      if (gate && gate->Active()) places.push_back(gate->Position());
    return places;
  };
  UITool::SetSkillInfo(Player(), Gate);
  const Vec3 first = Player().Position();
  // The third gate must not raise the number to three: the oldest one goes.
  for (const size_t expected : {1u, 2u, 2u}) {
    Player().PlayerInfo->BombFillAmount = 1;
    RunSeconds(1.1);
    Player().grenadeSkill->UserSkillStart();
    RunSeconds(4);
    EXPECT_EQ(standing(Player()).size(), expected);
    Player().mCharactrerController->Teleport(Player().Position() + Player().Object().ForwardAxis() * 5.0f);
  }
  // The player moves on by five after each gate, so the later two stand well over 3 from the
  // start. The first stood next to it, so this shows that it was the one to go.
  for (const Vec3& gate : standing(Player())) EXPECT_GT(glm::distance(gate, first), 3);

  PlayerControllerManager& other = *GameCache::GetPlayerPCM(-2);
  UITool::SetSkillInfo(other, Gate);
  // From here on he counts as a fighter whose actions come in messages, as tell makes them.
  other.PlayerInfo->ORoomUserInfo->IsRobotController = false;
  const auto tell = [&](SkillState state, int number) {
    const auto message = std::make_shared<SkillMessage>();
    message->SkillID = Gate;
    message->CSkillState = state;
    message->SkillMsgIdx = number;
    message->StartPos = other.Position() + Up * 0.3f;
    other.grenadeSkill->DoAction(message);
    RunSeconds(3);
  };
  // The start alone must not put up a gate. It appears with the release, and the end that carries
  // the same number, 1000, takes it away.
  tell(SkillState::开始, 0);
  EXPECT_TRUE(standing(other).empty());
  tell(SkillState::释放, 1000);
  EXPECT_EQ(standing(other).size(), 1u);
  tell(SkillState::结束, 1000);
  EXPECT_TRUE(standing(other).empty());
  TakeLog();
}

TEST_F(FightTest, ATurretFiresAtMonsters) {
  RoomInfo& room = *GameCache::RoomInfo;
  // The room's style, its single user and its map have to be set before Enter; the fixture's own
  // map must be the same as the room's.
  room.SetMFightStyle(FightStyle::闯关);
  room.RoomUserList.resize(1);
  room.mapId = map = 401;
  Enter();
  const auto monsters = MonstersManager::Targets();
  // The result is dereferenced at once, so there must be at least one monster.
  const Ref<MonsterCtrl> monster = *std::ranges::max_element(
      monsters, {}, [](const Ref<MonsterCtrl>& one) { return one->Hp->Max; });  // the weak ones blow themselves up
  // Keeps the monster beside him from beating him before the turret has done its work.
  Player().PlayerInfo->IsInvincible = true;
  Player().mCharactrerController->Teleport(monster->Position() + Vec3(3, 0.1f, 0));
  UITool::SetSkillInfo(Player(), 2010);
  Player().PlayerInfo->BombFillAmount = 1;
  RunSeconds(1.1);
  Player().grenadeSkill->UserSkillStart();
  // A monster that is already gone counts as beaten too, so the Ref is tested before Left is read.
  EXPECT_TRUE(RunUntil([&] { return !monster || monster->Left() < 1; }, 8));
  TakeLog();
}

TEST_F(FightTest, ASpringFlingsUpWhoStepsOnIt) {
  Enter();
  StopRobots();
  PlayerControllerManager& robot = *GameCache::GetPlayerPCM(-2);
  UITool::SetSkillInfo(robot, 2014);
  robot.mCharactrerController->Teleport(Player().Position() + Player().Object().ForwardAxis() * 3.0f);
  robot.PlayerInfo->BombFillAmount = 1;
  RunSeconds(1.1);
  robot.grenadeSkill->UserSkillStart();
  RunSeconds(2);
  const Ref<SceneObject> trap = SceneObject::FindActive("place_spring(Clone)");
  ASSERT_TRUE(trap);
  // Taken before he steps on the trap, so the rise is measured from the floor he stood on.
  const float ground = Player().Position().y;
  Player().mCharactrerController->Teleport(trap->Position() + Vec3(0.3f, 0.05f, 0));
  EXPECT_TRUE(RunUntil([&] { return Player().Position().y > ground + 1; }));
  EXPECT_TRUE(RunUntil([&] { return !trap->Active(); }));
  TakeLog();
}

TEST_F(FightTest, OneGateLeadsToTheOther) {
  Enter();
  StopRobots();
  UITool::SetSkillInfo(Player(), 2021);
  const Vec3 ahead = Player().Object().ForwardAxis();
  // Returns the point one step ahead of the player, where the gate is set down. The direction was
  // taken once at the beginning, so both gates lie on one line.
  const auto place = [&] {
    Player().PlayerInfo->BombFillAmount = 1;
    RunSeconds(1.1);
    Player().grenadeSkill->UserSkillStart();
    RunSeconds(2);
    return Player().Position() + ahead;
  };
  const Vec3 first = place();
  Player().mCharactrerController->Teleport(first - ahead * 5.0f);
  // The second gate is set down before he is moved onto it. With the start at 0 the first gate is
  // at 1, he goes to -4 and the second stands at -3, so they are four apart.
  Player().mCharactrerController->Teleport(place());
  EXPECT_TRUE(RunUntil([&] { return glm::distance(Player().Position(), first) < 0.5f; }));
  // He now stands on the first gate, which must not send him straight back.
  RunSeconds(0.5);
  EXPECT_LT(glm::distance(Player().Position(), first), 0.5f) << "he steps away first";
  TakeLog();
}

TEST_F(FightTest, PackagesAndHealingCirclesHelpTheOwnSide) {
  Enter();
  StopRobots();
  for (const auto& [skill, name] : {std::pair{2015, "place_package(Clone)"}, std::pair{2019, "place_heal(Clone)"}}) {
    SCOPED_TRACE(name);
    UITool::SetSkillInfo(Player(), skill);
    PlayerInfo& own = *Player().PlayerInfo;
    own.BombFillAmount = 1;
    // Cleared so that his own number, expected below, can only come from the help he gets here.
    own.SetAttackID(0);
    RunSeconds(1.1);
    Player().grenadeSkill->UserSkillStart();
    ASSERT_TRUE(RunUntil(Shown(name)));
    const Ref<SceneObject> placed = SceneObject::FindActive(name);
    RunSeconds(1.5);
    own.Hp->SetCur(30);
    Player().mCharactrerController->Teleport(placed->Position() + Vec3(0.3f, 0.1f, 0));
    EXPECT_TRUE(RunUntil([&] { return !placed->Active(); }));
    // More than one point above the 30 he was set to, so he has really been healed.
    EXPECT_GT(own.Hp->Cur(), 31);
    EXPECT_EQ(own.AttackID(), own.UserId) << "whoever counts hit points hears of it";
  }
  TakeLog();
}

}  // namespace
