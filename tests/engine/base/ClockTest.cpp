/*
 * Checks how game time treats very long frames and a scale of zero, using a component that counts
 * its fixed steps and notes the time they are given.
 */
#include "engine/base/clock.h"

#include "tests/Fixture.h"

namespace {

class Watch : public Component {
 public:
  void OnFixedStep() override {
    ++steps;
    // Delta answers with the step's length in here and with the frame's in OnFrame.
    stepDelta = Time::Delta();
  }
  void OnFrame() override { frameDelta = Time::Delta(); }

  int steps = 0;
  float stepDelta = 0, frameDelta = 0;
};

class ClockTest : public ClientTest {
 protected:
  void SetUp() override {
    ClientTest::SetUp();
    watch = SceneObject::Make("Watch")->Add<Watch>();
    RunFrames();  // steps begin after the start
    watch->steps = 0;
  }
  Ref<Watch> watch;
};

TEST_F(ClockTest, CountsLongFramesAsATenthOfASecond) {
  const double before = Time::Now();
  const int frame = Time::Frame();
  Engine::Step(5);
  EXPECT_NEAR(Time::Now() - before, 0.1, 1e-6);
  EXPECT_EQ(Time::Frame(), frame + 1);
  EXPECT_FLOAT_EQ(watch->frameDelta, 0.1f);
  EXPECT_FLOAT_EQ(watch->stepDelta, 0.02f);
  // The 5 s count as 0.1 s, which holds five steps of 0.02 s.
  EXPECT_EQ(watch->steps, 5);
}

TEST_F(ClockTest, StandsStillAtScaleZero) {
  Time::SetScale(0);
  const double game = Time::Now(), players = Time::Unscaled();
  RunFrames(30);
  Time::SetScale(1);
  EXPECT_EQ(Time::Now(), game);
  // Thirty frames make one second for the player, although the game's clock stood still.
  EXPECT_NEAR(Time::Unscaled() - players, 1, 1e-4);
  EXPECT_EQ(watch->steps, 0);
}

}  // namespace
