/*
 * Tests weapons that act while the button is down or when it is let go. EnterWith arms the player
 * before the fight begins, and the tests then press, wait and release through Weapon, reading ink,
 * score and rolling from the live fighter. Most of them break a hold with something else, such as
 * a jump, a dive, a throw or a freeze, and check that the weapon stops properly and works at the
 * next press. The last one drives a fighter by skill messages instead of the button.
 */
#include "core/LiveForEver.h"
#include "data/ArtResource.h"
#include "data/Item.h"
#include "data/RoomInfo.h"
#include "engine/base/text.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderers.h"
#include "fight/buffs/PlayerBuffController.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/camera/CrosshairController.h"
#include "fight/fighter/PlayerCharatorController.h"
#include "fight/model/AnimatorController.h"
#include "fight/skills/BaseSkill.h"
#include "tests/fight/FightFixture.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/UITool.h"

namespace {

// Weapons whose button is held: rollers, pens, charges.
class HeldWeapons : public FightPictures {
 protected:
  // The seat has to be filled before Enter, so that the fight starts with this weapon and its
  // skills.
  void EnterWith(int weapon) {
    RoomUserInfo& seat = *GameCache::RoomInfo->RoomUserList[0];
    seat.UserEquips.WeaponID = weapon;
    seat.TakeWeaponSkills();
    Enter();
  }
  static BaseSkill& Weapon() { return *Player().attackSkill; }
  static PlayerInfo& Info() { return *Player().PlayerInfo; }
  static bool Rolls() { return Player().playerCharatorController->IsBrushMoving(); }
  void Hold(double seconds) {
    Weapon().UserSkillStart();
    RunSeconds(seconds);
    Weapon().UserSkillEnd();
  }
  // An opponent in front of the player, with all his hit points.
  static PlayerInfo& PlaceEnemy(float distance) {
    PlayerControllerManager& enemy = *GameCache::GetPlayerPCM(-2);
    enemy.mCharactrerController->Teleport(Player().Position() + Player().Object().ForwardAxis() * distance);
    enemy.PlayerInfo->Hp->Add(enemy.PlayerInfo->Hp->Max);
    return *enemy.PlayerInfo;
  }
};

TEST_F(HeldWeapons, ARollerPaintsWhereItRollsAndFlingsWhenTapped) {
  EnterWith(12001);
  // 0.1 s is a tap: the roller flings paint and must not be rolling afterwards. The 0.5 s hold
  // below does roll.
  Hold(0.1);
  RunSeconds(0.3);
  Shoot("roller_fling");
  RunSeconds(0.7);
  EXPECT_FALSE(Rolls());
  EXPECT_GT(Info().AddMoScroe, 0);

  Weapon().UserSkillStart();
  RunSeconds(0.5);
  ASSERT_TRUE(Rolls());
  // Taken with the roller already down, so the fling and the press don't count in what follows.
  const float ink = Info().Ink.Cur, score = Info().AddMoScroe;
  RunSeconds(0.5);
  EXPECT_GE(Info().Ink.Cur, ink) << "who stands paints nothing";
  const PlayerInfo& enemy = PlaceEnemy(4);
  const float before = enemy.Hp->Cur();
  Player().MoveIng(JoystickState::移动, {0, 100});
  RunSeconds(1.5);
  Shoot("roller_rolls");
  EXPECT_LT(Info().Ink.Cur, ink);
  EXPECT_GT(Info().AddMoScroe, score);
  EXPECT_LT(enemy.Hp->Cur(), before);
  Player().MoveEnd(JoystickState::结束);
  Weapon().UserSkillEnd();
  EXPECT_FALSE(Rolls());
  RunSeconds(0.5);

  // A jump lifts it, until the next press.
  const Ref<SceneObject> guide = CrosshairController::Instance->Object().Find("CrossHair/SZ/Guide");
  Weapon().UserSkillStart();
  RunSeconds(0.8);
  EXPECT_TRUE(guide->Active());
  Player().PlayerJump();
  RunSeconds(0.3);
  EXPECT_FALSE(Rolls() || guide->Active());
  // The jump has already lifted the roller; this late release must do no harm before the next
  // press.
  Weapon().UserSkillEnd();
  RunSeconds(0.7);

  // From the ink: it stands up first.
  Player().AddChangeModeMsgToCache();
  RunSeconds(0.5);
  Weapon().UserSkillStart();
  RunSeconds(0.8);
  EXPECT_TRUE(Rolls());
  Player().AddChangeModeMsgToCache();
  RunSeconds(0.2);
  EXPECT_FALSE(Rolls());
  // Rolling may not leave its mark on the body: in the ink the controller has its radius of 0.5
  // again.
  EXPECT_EQ(Player().mCharactrerController->radius, 0.5f);

  Weapon().UserSkillStart();
  RunSeconds(0.8);
  EXPECT_TRUE(Rolls());
  // A change of weapon in the middle of a roll must end it at once, without waiting for a frame.
  Player().ChangeAttackSkill(*Item::GetItemByID(10001));
  EXPECT_FALSE(Rolls());
  TakeLog();
}

TEST_F(HeldWeapons, AThrowLeavesARollerOfUse) {
  EnterWith(12001);
  // Effects are pooled by art and colour, so this key finds the player's own bomb in flight.
  const std::string bomb =
      EffectRecoveryManager::KeyOf(ArtUrl(Player().grenadeSkill->Data.SkillEffect2), Info().SelfTrueColor());
  for (const double held : {0.1, 0.05}) {  // the arm comes down, or is on its way up
    Info().BombFillAmount = 1;
    Weapon().UserSkillStart();
    RunSeconds(held);
    // With 0.1 the button is up before the throw; with 0.05 it is still down, and the throw breaks
    // into the press.
    if (held > 0.07) Weapon().UserSkillEnd();
    RunSeconds(0.05);
    Player().grenadeSkill->UserSkillStart();
    Player().grenadeSkill->UserSkillEnd();
    bool flies = false;
    // Looked at in every frame, since the bomb may be back in the pool before the 60 frames are
    // over.
    for (int frame = 0; frame < 60; ++frame) {
      RunFrames();
      flies |= !EffectRecoveryManager::InUse(bomb).empty();
    }
    EXPECT_TRUE(flies) << held;
    // For 0.05 this is the first release, for 0.1 a second one. Either way the next press must
    // roll.
    Weapon().UserSkillEnd();
    Weapon().UserSkillStart();
    RunSeconds(1);
    EXPECT_TRUE(Rolls()) << held;
    Weapon().UserSkillEnd();
    RunSeconds(1);
  }
}

TEST_F(HeldWeapons, ARollerCrushesAFishThatItRollsOver) {
  EnterWith(12001);
  Weapon().UserSkillStart();
  RunSeconds(0.5);
  const PlayerInfo& enemy = PlaceEnemy(3);
  // The enemy dives on his own spot, 3 ahead, and the form is checked before the roller sets off,
  // so that it meets a fish and not a standing man.
  GameCache::GetPlayerPCM(-2)->AddChangeModeMsgToCache();
  RunSeconds(0.3);
  ASSERT_EQ(enemy.Form(), SelfMode::墨鱼);
  Player().MoveIng(JoystickState::移动, {0, 100});
  RunSeconds(1);
  EXPECT_TRUE(enemy.Hp->IsDie());
}

TEST_F(HeldWeapons, NothingEndsTheirFireForGood) {
  Enter();
  // Five weapons with two skills each make ten rounds in one fight, so the weapon is changed by
  // hand here and not through EnterWith.
  for (const int weapon : {10007, 12001, 14001, 14004, 16001})
    for (const int skill : {2010, 3013}) {  // set down, and an ultimate
      SCOPED_TRACE(Format("{} with {}", weapon, skill));
      const Item& item = *Item::GetItemByID(weapon);
      Player().TakeInHand(item);
      Player().SetSkill(item);
      Info().PWeapon = &item;
      UITool::SetSkillInfo(Player(), skill);
      Info().Energy.Cur = Info().Energy.Max;
      bool rolled = false;
      Weapon().UserSkillStart();
      RunFrames(8);
      // 2010 goes the way of the grenade, 3013 that of the special, which is why the energy was
      // filled. Both start 8 frames into the hold, with the button still down.
      skill < 3000 ? Player().grenadeSkill->UserSkillStart() : Player().activeSkill->UserSkill();
      RunFrames(120);
      Weapon().UserSkillEnd();
      RunSeconds(1);
      // Filled just before the second press, so that a loss of ink can only come from after it.
      Info().Ink.Cur = Info().Ink.Max;
      Weapon().UserSkillStart();
      for (int frame = 0; frame < 50; ++frame) {
        RunFrames();
        rolled |= Rolls();
      }
      Weapon().UserSkillEnd();
      RunSeconds(0.5);
      // Either sign will do. A roller that stands still spends no ink and shows itself by rolling;
      // the others must have spent more than 1.
      EXPECT_TRUE(rolled || Info().Ink.Cur < Info().Ink.Max - 1);
      RunSeconds(1);
    }
}

TEST_F(HeldWeapons, APenFlingsAtEachSwingUntilItIsDry) {
  EnterWith(16001);
  const PlayerInfo& enemy = PlaceEnemy(5);
  const float before = enemy.Hp->Cur();
  Weapon().UserSkillStart();
  RunSeconds(0.2);
  Shoot("pen_swing");
  RunSeconds(0.8);
  Shoot("pen_swings");
  EXPECT_LT(enemy.Hp->Cur(), before);
  EXPECT_GT(Info().AddMoScroe, 0);
  Weapon().UserSkillEnd();
  RunSeconds(1);
  // The stroke gets a second to fade first. After that the ink may rise but not fall.
  const float rested = Info().Ink.Cur;
  RunSeconds(0.5);
  EXPECT_GE(Info().Ink.Cur, rested);

  // Too little for 1.5 s of swings. The button stays down, so the pen has to come to rest because
  // it is dry.
  Info().Ink.Cur = 3;
  Weapon().UserSkillStart();
  RunSeconds(1.5);
  EXPECT_EQ(Player().AnimatorController->brushPenFireState, BrushFireState::待机) << "it ends by itself";
  TakeLog();
}

TEST_F(HeldWeapons, ADiveEndsTheStroke) {
  EnterWith(16001);
  Weapon().UserSkillStart();
  RunSeconds(0.4);
  Player().AddChangeModeMsgToCache();
  RunSeconds(0.5);
  // The release comes while he is already in the ink, and must not leave a stroke waiting for his
  // return.
  Weapon().UserSkillEnd();
  Player().AddChangeModeMsgToCache();
  RunSeconds(0.8);
  // Ten places from 0.6 to 2.4 ahead, each with refilled hit points. A stroke that still went on
  // would hurt the enemy at one of them.
  for (float ahead = 0.6f; ahead < 2.5f; ahead += 0.2f) {
    const PlayerInfo& enemy = PlaceEnemy(ahead);
    RunSeconds(0.2);
    EXPECT_GT(enemy.Hp->Cur(), 90) << ahead;  // the ink underfoot hurts a little
  }
  TakeLog();
}

TEST_F(HeldWeapons, AFullChargeReachesFar) {
  EnterWith(10007);
  LiveForEver::CameraFlow->jiaodu_y = -8;
  RunSeconds(0.5);
  // Far enough to tell the charges apart: 0.3 s of holding must fall short of 18, 1.4 s must reach
  // it.
  PlayerInfo& enemy = PlaceEnemy(18);
  // Both are read before the weak shot. The enemy must keep exactly this value, so it also serves
  // the full shot below.
  const float before = enemy.Hp->Cur(), ink = Info().Ink.Cur;
  Hold(0.3);
  RunSeconds(1);
  EXPECT_EQ(enemy.Hp->Cur(), before) << "half the way";
  EXPECT_GT(Info().Ink.Cur, ink - 10) << "at half the price";

  Weapon().UserSkillStart();
  RunSeconds(1.4);
  Shoot("charge_full");
  Weapon().UserSkillEnd();
  // The hit is expected within 0.07 s of the release; the paint gets a second more.
  RunSeconds(0.07);
  Shoot("charge_fires");
  EXPECT_LT(enemy.Hp->Cur(), before);
  RunSeconds(1);
  Shoot("charge_inks");
  EXPECT_GT(Info().AddMoScroe, 0);

  Weapon().UserSkillStart();
  // The freeze comes between press and release, so the release itself finds him unable to act and
  // must still end the charge.
  Player().playerBuffController->AddStopMoveBuff(0);
  Weapon().UserSkillEnd();
  EXPECT_FALSE(Player().AnimatorController->IsXuliFire) << "dizzy hands let go";
  Player().playerBuffController->ResetStopMove();
  TakeLog();
}

TEST_F(HeldWeapons, AScopeLooksCloser) {
  EnterWith(10009);
  LiveForEver::CameraFlow->jiaodu_y = -8;
  const Camera& eye = *Camera::Main();
  Weapon().UserSkillStart();
  RunSeconds(1);
  Shoot("scope");
  // The view narrows from 60 to about 20 while he charges, and must be exactly 60 again after the
  // shot.
  EXPECT_NEAR(eye.fieldOfView, 20, 0.1f);
  Weapon().UserSkillEnd();
  RunSeconds(0.5);
  EXPECT_EQ(eye.fieldOfView, 60);

  Weapon().UserSkillStart();
  RunSeconds(0.5);
  Player().AddChangeModeMsgToCache();
  RunSeconds(0.5);
  // Let go under the ink: this may neither bring the scope back nor lift him out of his fish form.
  Weapon().UserSkillEnd();
  RunSeconds(0.5);
  EXPECT_EQ(eye.fieldOfView, 60);
  EXPECT_EQ(Info().Form(), SelfMode::墨鱼) << "a dive ends the charge";
  TakeLog();
}

// Another client runs the fighter: messages tell what it does.
TEST_F(HeldWeapons, AFighterOfAnotherClientFollowsItsMessages) {
  // Seat 2 is the fighter -3. He gets his roller before EnterWith starts the fight, as the player
  // does.
  RoomUserInfo& seat = *GameCache::RoomInfo->RoomUserList[2];
  seat.UserEquips.WeaponID = 12001;
  seat.TakeWeaponSkills();
  EnterWith(10007);
  // From here on his robot no longer steers him, so what he does comes from the messages below.
  seat.IsRobotController = false;
  PlayerControllerManager& other = *GameCache::GetPlayerPCM(-3);
  BaseSkill& brush = *other.attackSkill;
  // Hands a message straight to the skill, aimed 6 ahead of him. The value matters while the state
  // is 持续, where it carries his ink.
  const auto tell = [&](SkillState state, float value = 1) {
    const auto message = std::make_shared<SkillMessage>();
    message->CSkillState = state;
    message->SkillPargam = value;
    message->EndPos = other.Position() + other.Object().ForwardAxis() * 6.0f;
    brush.DoAction(message);
  };
  tell(SkillState::开始);
  RunSeconds(0.5);
  EXPECT_TRUE(other.playerCharatorController->IsBrushMoving());
  // A value of 0 sets inkTime running. 5000 then clears it and leaves 50 in Ink.Cur, so the
  // sender's number replaces the local one.
  tell(SkillState::持续, 0);
  EXPECT_GT(other.PlayerInfo->inkTime, 0);
  tell(SkillState::持续, 5000);
  EXPECT_EQ(other.PlayerInfo->inkTime, 0);
  EXPECT_EQ(other.PlayerInfo->Ink.Cur, 50);
  tell(SkillState::结束);
  RunSeconds(0.6);
  EXPECT_FALSE(other.playerCharatorController->IsBrushMoving());
  // The fling has a message of its own after the end of the roll. It must show the effect here but
  // leave the ink at 50.
  tell(SkillState::释放);
  const std::string flung = EffectRecoveryManager::KeyOf("bullet_fling", other.PlayerInfo->SelfTrueColor());
  EXPECT_TRUE(RunUntil([&] { return !EffectRecoveryManager::InUse(flung).empty(); }));
  EXPECT_EQ(other.PlayerInfo->Ink.Cur, 50) << "it pays on its own client";
  TakeLog();
}

}  // namespace
