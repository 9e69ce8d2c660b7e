// A soft hat moves with its wearer.
#include "fight/buffs/PlayerBuffController.h"
#include "fight/model/AnimatorController.h"
#include "fight/skills/BaseSkill.h"
#include "figures/ClothesController.h"
#include "tests/fight/FightFixture.h"

namespace {

// The hat has an animator of its own, which must follow the fighter's running, firing, throwing,
// freezing and jumping.
TEST_F(FightPictures, ASoftHatMovesWithItsWearer) {
  constexpr int SoftHat = 20005;
  Enter();
  Player().ClothController->ChangeTire(SoftHat);
  const Ref<HairController> hat = Player().mHairController();
  // Everything below reads this animator, so without it the test stops here.
  ASSERT_TRUE(hat && hat->animator);
  const Animator& moves = *hat->animator;
  EXPECT_EQ(moves.GetInt("HAType"), static_cast<int>(HairAnimationType::同机枪));

  Player().MoveIng(JoystickState::移动, {0, 100});
  RunSeconds(0.4);
  EXPECT_GT(moves.GetFloat("zSpeed"), 0.9f);
  Shoot("soft_hat_runs");

  Player().attackSkill->UserSkillStart();
  EXPECT_TRUE(moves.GetBool("GunFire"));
  RunSeconds(0.1);
  // Shots and throws are looked up at index 1, apart from the jump, which is read from the default
  // state.
  EXPECT_EQ(moves.State(1), AnimName("Shots"));
  RunSeconds(1);
  EXPECT_FALSE(moves.GetBool("GunFire")) << "the burst is over";

  Player().grenadeSkill->UserSkillStart();
  RunSeconds(0.1);
  EXPECT_EQ(moves.State(1), AnimName("Throw"));
  Player().playerBuffController->AddStopMoveBuff(0);
  // No frame runs between the buff and this check: the hat must stop at once, and start again at
  // once.
  EXPECT_EQ(moves.speed, 0) << "frozen with him";
  Player().playerBuffController->ResetStopMove();
  EXPECT_EQ(moves.speed, 1);
  RunSeconds(1);

  Player().PlayerJump();
  RunFrames();
  EXPECT_EQ(moves.State(), AnimName("Jump"));

  // Under the ink nobody sees it. Back on land, and still running, it is as before.
  RunSeconds(1.5);
  // MoveEnd hasn't been called since the run began, so the hat has to pick up zSpeed again by
  // itself after the dive.
  Player().AddChangeModeMsgToCache();
  RunSeconds(1);
  Player().AddChangeModeMsgToCache();
  RunSeconds(1);
  EXPECT_GT(moves.GetFloat("zSpeed"), 0.9f);
  EXPECT_EQ(moves.GetInt("HAType"), static_cast<int>(HairAnimationType::同机枪));
  Player().MoveEnd(JoystickState::结束);
  TakeLog();
}

}  // namespace
