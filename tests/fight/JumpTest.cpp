// How fighters leave the ground: alike on every machine.
#include "engine/physics/colliders.h"
#include "engine/scene/engine.h"
#include "fight/model/AnimatorController.h"
#include "tests/fight/FightFixture.h"

namespace {

class Jumps : public FightTest {
 protected:
  // Steps until at least the given time has passed, so it may overshoot by part of a frame. The
  // frame length must be set first: at zero the loop would never end.
  void Run(float seconds) {
    for (float passed = 0; passed < seconds; passed += frame) Engine::Step(frame);
  }
  float frame = 0;
};

TEST_F(Jumps, LeadAsHighAndFarAtEveryFrameRate) {
  Enter();
  StopRobots();
  const Vec3 start = Player().Position();
  for (const bool fish : {false, true}) {
    for (const float rate : {15.0f, 30.0f, 60.0f}) {
      SCOPED_TRACE(Format("{} at {}", fish ? "fish" : "person", rate));
      frame = 1 / rate;
      Player().mCharactrerController->Teleport(start);
      Run(1);
      Player().MoveIng(JoystickState::移动, {0, 100});
      Run(0.5f);
      Player().PlayerJump();
      const Vec3 from = Player().Position();
      Vec3 now = from;
      float height = 0;
      // Ends when he lands, or after two seconds of game time if he doesn't.
      for (int step = 0; step < 2 * rate && Player().AnimatorController->IsJumping(); ++step) {
        Engine::Step(frame);
        const Vec3 before = std::exchange(now, Player().Position());
        // A limit on speed, so it scales with the frame: about 1.13 at 15 frames a second, 0.28 at
        // 60.
        EXPECT_LT(glm::distance(now, before), 17 * frame);
        height = std::max(height, now.y - from.y);
      }
      EXPECT_NEAR(height, 1.2f, 0.03f);
      EXPECT_NEAR(glm::distance(Vec2(now.x, now.z), Vec2(from.x, from.z)), fish ? 2.6f : 3.6f, 0.15f);
      Player().MoveEnd(JoystickState::结束);
      Run(0.5f);
    }
    // Changes his form after the three rates, so the second round jumps as a fish and the last
    // change turns him back.
    Player().AddChangeModeMsgToCache();
    Run(1);
  }
  // However hard he landed: who steps off an edge begins to fall there.
  Player().mCharactrerController->Teleport(start + Up * 4.0f);
  Engine::Step(frame);
  EXPECT_GT(Player().Position().y, start.y + 3.9f);
  TakeLog();
}

}  // namespace
