/*
 * Bends an arm of shoulder, elbow and hand towards a goal and checks where the hand ends up. The
 * fixture builds the arm at the origin, and each test adds its own solver to the shoulder or
 * swings a bone. Solvers work during frames, so the goal is moved first and the hand is read after
 * some have run.
 */
#include "engine/anim/limbs.h"

#include "tests/Fixture.h"

namespace {

class LimbsTest : public ClientTest {
 protected:
  void SetUp() override {
    ClientTest::SetUp();
    shoulder = SceneObject::Make("shoulder");
    elbow = SceneObject::Make("elbow", shoulder);
    hand = SceneObject::Make("hand", elbow);
    elbow->SetLocalPosition({0, -1, 0});
    // The bones are 1 and about 1.005 long, so the hand reaches some 2.005 from the shoulder.
    hand->SetLocalPosition({0, -1, 0.1f});
    goal = SceneObject::Make("goal");
  }
  Ref<SceneObject> shoulder, elbow, hand, goal;
};

TEST_F(LimbsTest, AHandReachesItsTargetAndStretchesAfterOneTooFar) {
  const Ref<TwoBoneLimb> limb = shoulder->Add<TwoBoneLimb>();
  limb->root = shoulder, limb->joint = elbow, limb->tip = hand, limb->target = goal;
  limb->rotationWeight = 1;
  // All within reach: the farthest is about 1.41 away.
  for (const Vec3& place : {Vec3(0.8f, 0.5f, 0.9f), Vec3(0, 1.2f, -0.5f), Vec3(-1, -1, 0)}) {
    goal->SetPosition(place);
    goal->SetEulerDegrees({10, 20, 30});
    RunFrames(2);
    EXPECT_TRUE(Near(hand->Position(), place, 0.01f)) << hand->Position().x;
    EXPECT_LT(Angle(hand->Rotation(), goal->Rotation()), 0.1f);
  }
  // Out of reach, so the arm points straight at it with its full length.
  goal->SetPosition({5, 0, 0});
  RunFrames();
  EXPECT_TRUE(Near(Normalise(hand->Position()), {1, 0, 0}, 0.01f));
  EXPECT_NEAR(glm::length(hand->Position()), 2, 0.01f);
}

TEST_F(LimbsTest, HalfAWeightGoesHalfTheWayAndStaysThere) {
  const Ref<TwoBoneLimb> limb = shoulder->Add<TwoBoneLimb>();
  limb->root = shoulder, limb->joint = elbow, limb->tip = hand, limb->target = goal;
  limb->hint = SceneObject::Make("hint");
  limb->hint->SetPosition({0, 0, -5});
  const Vec3 start = hand->Position();
  goal->SetPosition({1, -0.5f, 0.5f});
  limb->positionWeight = 0.5f;
  // Ten frames show that each one starts from the arm's own pose. Starting from the last result,
  // the hand would be three quarters of the way after two frames and go on creeping.
  RunFrames(10);
  EXPECT_TRUE(Near(hand->Position(), (start + goal->Position()) * 0.5f, 0.01f));
  EXPECT_LT(elbow->Position().z, 0) << "the elbow points to its hint";
  limb->SetEnabled(false);
  // No frame runs in between: switching the limb off puts the pose back at once.
  EXPECT_TRUE(Near(hand->Position(), start, 0.01f));
}

TEST_F(LimbsTest, AChainReachesRoundCorners) {
  const Ref<Chain> chain = shoulder->Add<Chain>();
  // A third bone, about 0.51 long, which the two-bone limb couldn't bend.
  const Ref<SceneObject> finger = SceneObject::Make("finger", hand);
  finger->SetLocalPosition({0, -0.5f, 0.1f});
  chain->tip = finger, chain->target = goal;
  goal->SetPosition({0.7f, -0.9f, 0.8f});
  RunFrames(3);
  EXPECT_TRUE(Near(finger->Position(), goal->Position(), 0.02f));
}

TEST_F(LimbsTest, AHitSwingsABoneAndFades) {
  HitReaction(elbow, {0, 0, 1}, 3);
  RunFrames(2);
  // The quaternion has w first, so this is the angle away from no turn at all.
  EXPECT_GT(Angle(elbow->LocalRotation(), Quat(1, 0, 0, 0)), 10);
  RunFrames(20);
  EXPECT_NEAR(Angle(elbow->LocalRotation(), Quat(1, 0, 0, 0)), 0, 0.01f);
}

}  // namespace
