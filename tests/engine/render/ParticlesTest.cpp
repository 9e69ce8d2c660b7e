/*
 * Checks how many particles live at given moments while an effect bursts, ends, loops and starts
 * again, and whether it counts as seen when nothing is drawn.
 */
#include "engine/render/particles.h"

#include "tests/Fixture.h"

namespace {

class ParticlesTest : public ClientTest {
 protected:
  void SetUp() override {
    ClientTest::SetUp();
    particles = SceneObject::Make("effect")->Add<Particles>();
    particles->rate = 30;
    particles->duration = particles->lifetime = 0.5f;
  }
  Ref<Particles> particles;
};

TEST_F(ParticlesTest, AnEffectEndsAndStartsAgainWhenItIsShownAgain) {
  particles->burst = 5;
  // A frame is a thirtieth of a second, so a rate of 30 adds one particle to the burst: 5 + 1 = 6.
  RunFrames(1);
  EXPECT_EQ(particles->Count(), 6);
  RunSeconds(0.4);
  EXPECT_NEAR(particles->Count(), 18, 1);
  particles->Object().SetActive(true);  // already shown
  // By now 1.1 seconds have passed, more than duration and lifetime together (0.5 + 0.5).
  RunSeconds(0.7);
  EXPECT_EQ(particles->Count(), 0);
  EXPECT_FALSE(particles->Alive());
  particles->Object().SetActive(false);
  particles->Object().SetActive(true);
  EXPECT_TRUE(particles->Alive());
  RunFrames(1);
  EXPECT_EQ(particles->Count(), 6);
}

TEST_F(ParticlesTest, ALoopingOneKeepsItsLimit) {
  particles->looping = true;
  particles->burst = 50;
  particles->limit = 20;
  // The rate alone would keep about 30 * 0.5 = 15 alive, so 20 takes the burst as well.
  RunSeconds(3);
  EXPECT_EQ(particles->Count(), 20);
}

TEST_F(ParticlesTest, WithoutDrawingItIsKnownWhatWouldBeSeen) {
  EXPECT_FALSE(particles->DrawnSinceLastFrame());
  const Ref<Camera> camera = SceneObject::Make("camera")->Add<Camera>();
  EXPECT_TRUE(particles->DrawnSinceLastFrame());
  camera->mask = 2;
  EXPECT_FALSE(particles->DrawnSinceLastFrame());
}

}  // namespace
