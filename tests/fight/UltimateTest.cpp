/*
 * Uses the big skills in a real fight and measures what they do to opponents, to the own side and
 * to the one who uses them. Enter places three fighters around the player and gives each 1000
 * health, from which Lost later reads the damage. Most tests then press the skill button and
 * follow the action by waiting for states and letting seconds pass. Others call the skill
 * directly, give it to another fighter or let its user die, to see that devices, beams and
 * borrowed weapons go away again.
 */
#include "core/LiveForEver.h"
#include "engine/physics/colliders.h"
#include "fight/buffs/PlayerBuffController.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/fighter/FighterLife.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/skills/ChangeGunSkill.h"
#include "figures/EquipsController.h"
#include "tests/fight/FightFixture.h"
#include "ui/UITool.h"

namespace {

// The player on open ground, with an opponent ahead and one of his own side next to that.
class UltimateTest : public FightPictures {
 protected:
  // With ahead 8, fighter -2 stands 8 in front, -3 one step to the right of him on the player's
  // side, and -4, an opponent, 3 behind. Energy is filled after the skill is set, so that the
  // button can be used at once. Forward is read after the camera has been turned.
  void Enter(int skill, float ahead) {
    FightPictures::Enter();
    UITool::SetSkillInfo(Player(), skill);
    Info().Energy.Cur = Info().Energy.Max;
    LiveForEver::CameraFlow->SetCameraAngel({0, -60});
    const Vec3 forward = Player().Object().ForwardAxis();
    Put(-2, forward * ahead);
    Put(-3, forward * ahead + Player().Object().RightAxis());
    Put(-4, forward * -3.0f);
    for (const int id : {-2, -3, -4}) {
      // With 1000 health a hit of about 100 doesn't kill, so damage can be added up over a whole
      // skill.
      HpUtil& hp = *GameCache::GetPlayerPCM(id)->PlayerInfo->Hp;
      hp.Max = 1000;
      hp.SetCur(1000);
    }
    RunSeconds(1);
  }
  // Measures from where the player stands now. The extra 0.2 upwards keeps the fighter from
  // starting inside the ground.
  static void Put(int id, Vec3 fromPlayer) {
    GameCache::GetPlayerPCM(id)->mCharactrerController->Teleport(Player().Position() + fromPlayer + Up * 0.2f);
  }
  static PlayerInfo& Info() { return *Player().PlayerInfo; }
  // Counts from the 1000 that Enter gives, so it means nothing for a fighter who wasn't set up
  // there or who has come back to life.
  static float Lost(int id) { return 1000 - GameCache::GetPlayerPCM(id)->PlayerInfo->Hp->Cur(); }
  bool Use() { return Press(FightBaseUI::BInstance->UISkill->Object()); }
};

TEST_F(UltimateTest, ACannonBlowsABeamOverTheMap) {
  Enter(3001, 8);
  ASSERT_TRUE(Use());
  EXPECT_FALSE(Info().IsCanMove());
  EXPECT_LT(Info().Energy.Cur, 5);
  RunSeconds(0.3);
  Shoot("cannon_held");
  ASSERT_TRUE(RunUntil([] { return Info().IsCanMove(); }));
  RunSeconds(1);
  Shoot("cannon_aims");
  // One second after the player can move again nobody is hurt yet: the beam needs a time of
  // aiming. Damage is expected only 1.2 seconds later.
  EXPECT_EQ(Lost(-2), 0);
  RunSeconds(1.2);
  Shoot("cannon_fires");
  EXPECT_GT(Lost(-2), 0);
  RunSeconds(3);
  // Comes to more than 95, that is 135 less 40, so a single hit of 45 wouldn't be enough. Fighter
  // -3 stands one step beside the target and must still lose nothing.
  EXPECT_GT(Lost(-2), 3 * 45 - 40);
  EXPECT_EQ(Lost(-3), 0) << "the own side";
  EXPECT_EQ(Lost(-4), 0) << "behind";
  EXPECT_FALSE(SceneObject::FindActive("strike_cannon(Clone)"));
  EXPECT_FALSE(SceneObject::FindActive("strike_beam(Clone)"));
  TakeLog();
}

TEST_F(UltimateTest, RocketsFallOnTheNearestOpponent) {
  Enter(3003, 9);
  // Enter has put -4 only 3 behind, nearer than the 9 to -2. Moved 30 away, he leaves -2 as the
  // nearest opponent.
  Put(-4, Player().Object().ForwardAxis() * -30.0f);
  ASSERT_TRUE(Use());
  RunSeconds(0.3);
  Shoot("rocket_held");
  RunSeconds(1.5);
  Shoot("rocket_falls");
  // The rocket is still in the air 1.8 seconds after the press, and 0.35 seconds later it must
  // have hit for more than 80.
  EXPECT_EQ(Lost(-2), 0);
  RunSeconds(0.35);
  Shoot("rocket_bursts");
  EXPECT_GT(Lost(-2), 80);
  RunSeconds(4);
  Shoot("rocket_ink");
  EXPECT_GT(Info().AddMoScroe, 0);
  EXPECT_EQ(Lost(-3), 0);
  EXPECT_FALSE(SceneObject::FindActive("strike_launcher(Clone)"));
  TakeLog();
}

TEST_F(UltimateTest, ALoudspeakerStaysWhereItWasPut) {
  Enter(3008, 6);
  ASSERT_TRUE(Use());
  RunSeconds(0.3);
  Shoot("speaker_put");
  const Ref<SceneObject> speaker = SceneObject::FindActive("strike_speaker(Clone)");
  ASSERT_TRUE(speaker);
  const Vec3 place = speaker->Position();
  RunSeconds(2.6);
  Shoot("speaker_blows");
  // Compared exactly, with no tolerance: the speaker may not move at all in the 2.6 seconds before
  // it blows.
  EXPECT_EQ(speaker->Position(), place);
  EXPECT_GT(Lost(-2), 0);
  EXPECT_EQ(Lost(-3), 0);
  TakeLog();
}

TEST_F(UltimateTest, AVortexPullsOpponentsAlone) {
  Enter(3006, 8);
  ASSERT_TRUE(Use());
  const auto pulls = [](int id) { return GameCache::GetPlayerPCM(id)->rpcPlayerManager->Attractions.size(); };
  ASSERT_TRUE(RunUntil([&] { return pulls(-2) > 0; }));
  EXPECT_TRUE(Info().IsCanMove()) << "free as the bomb leaves";
  // Looked at while -2 is being pulled, as an empty list for -3 would prove nothing before or
  // after that. The second wait then makes sure that the pull ends.
  EXPECT_EQ(pulls(-3), 0) << "the own side";
  ASSERT_TRUE(RunUntil([&] { return pulls(-2) == 0; }));
  TakeLog();
}

TEST_F(UltimateTest, ASlamHurtsLessFartherAway) {
  Enter(3007, 2.5f);
  // Puts -4 at 6.5 behind, so that two distances can be compared and the slam is seen to work on
  // both sides of the player.
  Put(-4, Player().Object().ForwardAxis() * -6.5f);
  ASSERT_TRUE(Use());
  // The player is first held and then let go. Without this wait the next one, for IsCanMove, could
  // pass before the slam has begun.
  ASSERT_TRUE(RunUntil([] { return !Info().IsCanMove(); }));
  RunSeconds(0.5);
  EXPECT_EQ(Lost(-2), 0);
  ASSERT_TRUE(RunUntil([] { return Info().IsCanMove(); }));
  RunSeconds(0.5);
  constexpr float InInk = 6;  // what the ground takes meanwhile
  // Takes 10 from 110 for each whole step of distance: 2.5 away leaves 110 - 20 = 90, and 6.5 away
  // leaves 110 - 60 = 50. With the tolerance of 6, the first may be 84 to 96 and the second 44 to
  // 56.
  EXPECT_NEAR(Lost(-2), 110 - 2 * 10, InInk);
  EXPECT_NEAR(Lost(-4), 110 - 6 * 10, InInk);
  EXPECT_EQ(Lost(-3), 0) << "the own side";
  EXPECT_GT(Info().AddMoScroe, 0);
  TakeLog();
}

// The first two skills must reach both opponents, one 8 ahead and one 3 behind, and nobody of the
// own side. The third must reach the player and -3 only.
TEST_F(UltimateTest, SomeWorkOnAWholeSide) {
  constexpr struct {
    int skill, buff;
    bool ownSide;
  } cases[] = {{3010, 11024, false}, {3014, 11029, false}, {3015, 11005, true}};
  Enter(3010, 8);
  for (const auto& [skill, buff, ownSide] : cases) {
    SCOPED_TRACE(skill);
    UITool::SetSkillInfo(Player(), skill);
    Info().Energy.Cur = Info().Energy.Max;
    Player().activeSkill->UserSkill();
    const auto has = [id = buff](int fighter) {
      const auto& buffs = GameCache::GetPlayerPCM(fighter)->playerBuffController->SelfBuffList;
      return std::ranges::any_of(buffs, [id](const auto& held) { return held->SBuff->BuffID == id; });
    };
    // Waits for one fighter who should have the buff, and then expects the rest of the side to
    // have it at the same moment.
    EXPECT_TRUE(RunUntil([&, nearest = ownSide ? Own : -2] { return has(nearest); }));
    EXPECT_EQ(has(Own), ownSide);
    EXPECT_EQ(has(-3), ownSide);
    EXPECT_EQ(has(-4), !ownSide);
    // The player has to be free to act again before the next case uses another skill.
    EXPECT_TRUE(RunUntil([] { return !Info().IsCloudNotDoAct(); }));
  }
  TakeLog();
}

TEST_F(UltimateTest, WhoDiesWithADeviceInHandLosesIt) {
  constexpr struct {
    int fighter, skill;
    const char* device;
  } cases[] = {{Own, 3001, "strike_cannon(Clone)"}, {-2, 3003, "strike_launcher(Clone)"}};
  Enter(3001, 8);
  // The skill is used directly and not by the button, since the second case belongs to -2. Devices
  // are looked up by name in the whole scene, so they must be seen active before the death for
  // their absence to count afterwards.
  for (const auto& [id, skill, device] : cases) {
    SCOPED_TRACE(device);
    PlayerControllerManager& fighter = *GameCache::GetPlayerPCM(id);
    PlayerInfo& info = *fighter.PlayerInfo;
    UITool::SetSkillInfo(fighter, skill);
    info.Energy.Cur = info.Energy.Max;
    fighter.activeSkill->UserSkill();
    EXPECT_TRUE(info.IsCloudNotDoAct());
    EXPECT_TRUE(SceneObject::FindActive(device));
    fighter.SendDieToSelf(-3, 1001);
    RunFrames(2);
    EXPECT_FALSE(SceneObject::FindActive(device));
    EXPECT_FALSE(info.IsCloudNotDoAct());
  }
  TakeLog();
}

TEST_F(UltimateTest, ABeamGoesWithItsFighter) {
  Enter(3001, 8);
  ASSERT_TRUE(Use());
  const auto blows = [] { return static_cast<bool>(SceneObject::FindActive("strike_beam(Clone)")); };
  // Dying before the beam is there would prove nothing, so the test stops here if it never comes.
  ASSERT_TRUE(RunUntil(blows));
  Player().SendDieToSelf(-3, 1001);
  RunFrames(2);
  EXPECT_FALSE(blows());
  TakeLog();
}

TEST_F(UltimateTest, ABombardmentSparesNobody) {
  Enter(3001, 8);
  UITool::HitRandom(20007, GameCache::GetPlayerPCM(-2)->Position());
  // Unlike the skills above, this one also kills the own side: -2 at the centre and -3 one step
  // beside him lose all of their 1000. The player, 8 away, lives.
  for (const int id : {-2, -3}) {
    const PlayerInfo& victim = *GameCache::GetPlayerPCM(id)->PlayerInfo;
    EXPECT_TRUE(RunUntil([&] { return victim.Hp->IsDie(); }));
  }
  EXPECT_FALSE(Info().Hp->IsDie());
  TakeLog();
}

TEST_F(UltimateTest, AnotherWeaponForAWhile) {
  Enter(3001, 8);
  constexpr int Gatling = 14001;
  const int own = Player().EquipController->EquipID;
  // A row made by hand: BuffIDPool carries the weapon's id as text, here 14001. SetAction and
  // RemoveAction are gone through once before use, and the skill has to work after that.
  Skill row;
  row.SkillEnum = static_cast<int>(SkillEnums::ChangeGun);
  row.BuffIDPool = std::to_string(Gatling);
  const auto skill = BaseSkill::Make("ChangeGunSkill", row);
  skill->SetAction(Player());
  skill->RemoveAction();

  skill->UserSkill();
  EXPECT_EQ(Player().EquipController->EquipID, Gatling);
  EXPECT_EQ(Player().attackSkill->Data.ID, 1401);
  RunSeconds(0.5);
  Shoot("gun_swapped");
  skill->UserSkillEnd();
  EXPECT_EQ(Player().EquipController->EquipID, own);

  Player().AddChangeModeMsgToCache();
  RunSeconds(1);
  static_cast<ChangeGunSkill&>(*Player().changeGunSkill).ChangeGun(Gatling);
  EXPECT_TRUE(RunUntil([] { return Player().EquipController->EquipID == Gatling; }));
  EXPECT_FALSE(Info().IsCloudNotDoAct());
  // Invincibility is taken away first so that the death counts. It must end the loan and bring
  // back the player's own weapon.
  Info().IsInvincible = false;
  Player().SendDieToSelf(-2, 1001);
  EXPECT_EQ(Player().EquipController->EquipID, own);

  Player().SJWQChangeWeapon(Gatling);  // what he chooses while he is down stays his
  // Waits for the return to life with the chosen weapon. The second death then shows the
  // difference: a borrowed weapon is given back, a chosen one is kept.
  ASSERT_TRUE(RunUntil([] { return !Player().life->IsOut() && Player().EquipController->EquipID == Gatling; }));
  Player().SendDieToSelf(-2, 1001);
  EXPECT_TRUE(Player().life->IsOut());
  EXPECT_EQ(Player().EquipController->EquipID, Gatling);
  TakeLog();
}

}  // namespace
