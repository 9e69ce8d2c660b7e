/*
 * Fires guns in a running fight and judges them by what they leave behind: ink spent, paint score
 * won and hit points lost. Enter puts the player on open ground, Take arms him and sets the
 * opponent at the point he aims at, and Fire and Release work the button. Take has to come before
 * Health, since it fills in the shared enemy. The later tests swap skill rows or lend a skill in
 * mid-fight and check what the fighter holds afterwards.
 */
#include "core/LiveForEver.h"
#include "data/ArtResource.h"
#include "engine/physics/colliders.h"
#include "fight/bombs/PaoPaoMarkController.h"
#include "fight/bombs/PaoYanbaoController.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/paint/PaintColorController.h"
#include "fight/skills/BaseSkill.h"
#include "tests/fight/FightFixture.h"
#include "ui/EffectRecoveryManager.h"

namespace {

// The player is on open ground, and an opponent stands where he aims.
class Guns : public FightPictures {
 protected:
  void Enter() {
    FightPictures::Enter();
    Player().mCharactrerController->Teleport(Player().Position() + Player().Object().ForwardAxis() * 14.0f);
    LiveForEver::CameraFlow->SetCameraAngel({0, -20});
  }
  // Gives each gun the same start: clean ground, full ink and an enemy with 100 hit points. The
  // change of weapon gets 1.5 s before the rest.
  void Take(int weapon) {
    PaintColorController::Instance->ResetAllColor();  // there is ink to win again
    Player().SJWQChangeWeapon(weapon);
    RunSeconds(1.5);
    Player().PlayerInfo->Ink.Cur = Player().PlayerInfo->Ink.Max;
    enemy = GameCache::GetPlayerPCM(-2);
    enemy->PlayerInfo->Hp->SetCur(100);
    // The aim point depends on the skill row of the gun in hand, so this must follow the change of
    // weapon.
    enemy->mCharactrerController->Teleport(Player().GetNormalAttackPoint(Gun().Data));
    RunFrames();
  }
  // Holds the fire button.
  void Fire(double seconds) {
    // Fire doesn't let go at the end. Two calls in a row make one long hold with a second start in
    // the middle, and the caller must Release.
    Gun().UserSkillStart();
    for (double held = 0; held < seconds; held += 1.0 / 30) {
      Gun().UserSkill();
      RunFrames();
    }
  }
  void Release(double seconds) {
    Gun().UserSkillEnd();
    RunSeconds(seconds);
  }
  static BaseSkill& Gun() { return *Player().attackSkill; }
  static float Ink() { return Player().PlayerInfo->Ink.Cur; }
  float Health() const { return enemy->PlayerInfo->Hp->Cur(); }
  Ref<PlayerControllerManager> enemy;
};

TEST_F(Guns, EachPaintsAndHurts) {
  Enter();
  const struct {
    const char* name;
    int weapon;
    double held;  // seconds until its first shot has arrived
  } guns[] = {{"launcher", 15001, 0.8}, {"bubble_gun", 13001, 0.5}, {"gatling", 14001, 1.1}};
  for (const auto& gun : guns) {
    SCOPED_TRACE(gun.name);
    Take(gun.weapon);
    // The score runs on from gun to gun, so each is compared with its own start.
    const float score = Player().PlayerInfo->AddMoScroe;
    // The hold is split so that a picture falls halfway: the launcher's 0.8 s becomes 0.4 s before
    // "flies" and 0.4 s before "hits".
    Fire(gun.held / 2);
    Shoot(Format("{}_flies", gun.name));
    Fire(gun.held / 2);
    Shoot(Format("{}_hits", gun.name));
    Release(0.5);
    EXPECT_LT(Health(), 90);
    EXPECT_GT(Player().PlayerInfo->AddMoScroe, score);
    // Read half a second after the release. Ink may refill from here, but a further drop would
    // mean that the gun still fires.
    const float left = Ink();
    EXPECT_LT(left, 99);
    RunSeconds(0.5);
    EXPECT_GE(Ink(), left) << "the button is up";
    Shoot(Format("{}_after", gun.name));
  }
}

TEST_F(Guns, APiercingShotAlsoComesOutOfInk) {
  Enter();
  Take(10011);
  Player().AddChangeModeMsgToCache();
  RunSeconds(0.5);
  ASSERT_EQ(Player().PlayerInfo->Form(), SelfMode::墨鱼);
  // One press from the ink has to do both: bring him back to human form and let the shot go.
  Gun().UserSkillStart();
  RunSeconds(1.5);
  EXPECT_EQ(Player().PlayerInfo->Form(), SelfMode::人形);
  EXPECT_LT(Health(), 90);
}

TEST_F(Guns, GatlingsSpinUpAndTornadoesRun) {
  constexpr int Art = 999999, Row = 999999;
  Enter();
  Take(14001);
  const float full = Ink();
  // 0.6 s is too short for a first shot, so the ink must be exactly as before. After a gap of 0.1
  // s another 0.5 s is enough, because the spin carries over: 0.6 + 0.5 = 1.1 s, the time the
  // gatling gets in the table above.
  Fire(0.6);
  Shoot("gatling_spins");
  Release(0.1);
  EXPECT_EQ(Ink(), full);
  Fire(0.5);
  EXPECT_LT(Ink(), full) << "the barrels still turned";
  Release(1);

  GameCache::ArtResource.Add({.ID = Art, .Url = "bullet_tornado"});
  // A copy, so the gatling's own row stays as it is. The new row must be in BaseSkills before
  // SetSkillBecauseOfBuff asks for it by ID.
  Skill row = Gun().Data;
  row.ID = Row;
  row.SkillEnum = static_cast<int>(SkillEnums::LongJuanFeng);
  row.SkillEffect2 = Art;
  row.FlySpeed = 8;
  row.DamageSpace = {1.5f, 3, 0};
  GameCache::BaseSkills.Add(row);
  Player().RemoveAction();
  Player().SetSkillBecauseOfBuff(Row);
  Fire(0.1);
  RunSeconds(0.2);
  Shoot("tornado_runs");
  RunSeconds(0.8);
  Shoot("tornado_hits");
  EXPECT_TRUE(enemy->PlayerInfo->Hp->IsDie());
}

TEST_F(Guns, StoredPressureWaitsForTheNextPress) {
  Enter();
  Take(14004);
  const float full = Ink();
  // Two equal presses of 0.6 s with more than a second between them. The first may not cost ink,
  // the second must, so the pressure of the first has to outlast the pause.
  for (const bool enough : {false, true}) {
    Fire(0.6);
    Release(0.2);
    EXPECT_EQ(Ink() < full, enough);
    RunSeconds(1);
  }
}

TEST_F(Guns, ATornadoThatWasFoundGoesWithTheEnergyOrItsFighter) {
  constexpr int Tornado = 5000005;
  Enter();
  for (const int weapon : {10001, 12001}) {
    SCOPED_TRACE(weapon);
    Take(weapon);
    enemy->mCharactrerController->Teleport(Player().Position() + Player().Object().ForwardAxis() * 5.0f);
    // Holding both skills keeps them alive, so the pointer comparisons below can't be fooled by a
    // new skill at an old address.
    const std::shared_ptr<BaseSkill> own = Player().attackSkill, special = Player().activeSkill;
    Player().LendSkill(Tornado);
    ASSERT_NE(Player().attackSkill, own);
    Fire(2.5);
    EXPECT_TRUE(enemy->PlayerInfo->Hp->IsDie());
    Player().activeSkill->UserSkill();
    EXPECT_TRUE(Player().IsActiveSkillTime()) << "his own special has to wait";
    // The lent skill has to run out by itself, and the very same object must return to his hand,
    // not a new one of the same kind.
    EXPECT_TRUE(RunUntil([&] { return Player().attackSkill == own; }, 12));
    EXPECT_EQ(Player().activeSkill, special);
  }
  Player().LendSkill(Tornado);
  // He dies with the tornado still lent. Here the ID is compared, because after a death the weapon
  // may be a new object.
  Player().DoNormalDie(-2, 1001);
  RunFrames(2);
  EXPECT_NE(Player().attackSkill->Data.ID, Tornado);
  TakeLog();
}

TEST_F(Guns, RobotsUseGatlingsAndBubblesComeBack) {
  Enter();
  Take(13001);
  enemy->SJWQChangeWeapon(14001);
  RunSeconds(1.2);
  // A robot's gun is given its target with the press; Up lifts the point off the player's feet.
  enemy->attackSkill->UserSkillStart(Player().Position() + Up);
  enemy->RobotLookAtPos(Player().Position());
  EXPECT_TRUE(RunUntil([] { return Player().PlayerInfo->Hp->Cur() < 90; }, 30));
  Shoot("gatling_of_a_robot");
  enemy->attackSkill->UserSkillEnd();

  // Four burst together; three of them stay, and come when they are called.
  const Ref<SceneObject> burst = SceneObject::Make("Burst");
  burst->Add<RecoveryTime>();
  const Ref<PaoYanbaoController> bubbles = burst->Add<PaoYanbaoController>();
  // Four marks in a row, 2 apart and centred on the burst. With SkillObjMax at 3 below, one of
  // them has to go.
  for (const float side : {-3.0f, -1.0f, 1.0f, 3.0f}) {
    bubbles->MarkPoints.push_back(SceneObject::Make("Mark", burst));
    bubbles->MarkPoints.back()->SetLocalPosition({side, 1, 0});
  }
  Skill row = Gun().Data;
  row.SkillObjMax = 3;
  row.FlySpeed = 6;
  const auto message = std::make_shared<SkillMessage>();
  message->EndPos = enemy->Position();
  message->PlayerDirction = Up;
  // Full again, so the loss checked below comes from the burst.
  enemy->PlayerInfo->Hp->SetCur(100);
  bubbles->InitWithBombInfo(BulletInfo::GetBulletInfo(Player(), message, row, Gun().shared_from_this()), {});
  RunSeconds(0.6);
  Shoot("bubbles_wait");
  EXPECT_LT(Health(), 100);
  ASSERT_EQ(Player().huiXuanBubbles.size(), 3u);
  const Ref<PaoPaoMarkController> mark = Player().huiXuanBubbles[0];
  // Measured before the call, so that coming at least 1 nearer in 0.7 s shows the bubble flying
  // home. Two seconds later it must be switched off.
  const float distance = glm::distance(mark->Position(), Player().Position());
  Player().RaisePaopaoHuiXuan(row);
  RunSeconds(0.7);
  Shoot("bubbles_return");
  EXPECT_LT(glm::distance(mark->Position(), Player().Position()), distance - 1);
  RunSeconds(2);
  EXPECT_FALSE(mark->Object().Active());
}

}  // namespace
