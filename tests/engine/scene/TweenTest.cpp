/*
 * Runs tweens, paths and shakes on one object and compares its place, turn or size with values
 * worked out by hand. A frame is a thirtieth of a second, so 30 frames make up a tween of one
 * second, and Linear easing is set where a value on the way matters. The fixture's end function
 * counts finished tweens in ends, which tells a tween that ran out from one that was killed or
 * lost its target.
 */
#include "engine/scene/tween.h"

#include "engine/scene/path.h"
#include "tests/Fixture.h"

namespace {

class TweenTest : public ClientTest {
 protected:
  void SetUp() override {
    ClientTest::SetUp();
    object = SceneObject::Make("a");
  }
  float X() const { return object->LocalPosition().x; }

  Ref<SceneObject> object;
  int ends = 0;
  std::function<void()> end = [this] { ++ends; };
};

TEST_F(TweenTest, StartsFromTheValueOfItsFirstStep) {
  Tween::MoveLocalX(object, 10, 1).Ease(Linear).Delay(0.5f).Then(end);
  RunSeconds(0.4);
  // Moved during the delay, so the tween has to start from 8. One second in, it has run for half
  // its time: 8 + (10 - 8) / 2 = 9.
  object->SetLocalPosition({8, 0, 0});
  RunSeconds(0.6);
  EXPECT_NEAR(X(), 9, 0.1f);
  EXPECT_EQ(ends, 0);
  RunSeconds(0.6);
  EXPECT_EQ(X(), 10);
  EXPECT_EQ(ends, 1);
}

TEST_F(TweenTest, OfTwoOnOneValueTheLaterWinsAndBothTellTheirEnd) {
  Tween::MoveLocalX(object, 100, 1).Then(end);
  Tween::MoveLocalX(object, 3, 0.5f).Delay(0.25f).Then(end);
  RunSeconds(0.2);
  EXPECT_GT(X(), 20) << "the later one has not begun";
  // At 0.8 seconds the later one is through (0.25 + 0.5), while the first would still be running
  // until 1. It must not write its value any more, yet it still reports its end.
  RunSeconds(0.6);
  EXPECT_EQ(X(), 3);
  RunSeconds(0.4);
  EXPECT_EQ(X(), 3);
  EXPECT_EQ(ends, 2);
  Tween::Scale(object, 2, 0.2f).Loops(-1, Loop::BackAndForth);
  RunSeconds(0.1);
  Tween::Scale(object, 1, 0.1f);
  RunSeconds(1);
  EXPECT_EQ(object->LocalScale().x, 1) << "one without end gives way for good";
}

TEST_F(TweenTest, EndsSilentlyWithItsTarget) {
  Tween::MoveLocalX(object, 1, 0.2f).Then(end);
  const Tween killed = Tween::Scale(object, 4, 0.2f).Then(end);
  RunFrames(2);
  object->Destroy();
  RunSeconds(0.5);
  EXPECT_EQ(ends, 0);
  EXPECT_FALSE(killed.Playing());
  Tween::MoveLocalX(object, 1, 0.2f).From(2).Then(end);  // a target that is gone already
  RunSeconds(0.5);
  EXPECT_EQ(ends, 0);
}

TEST_F(TweenTest, LoopsReturnRestartOrGoOn) {
  const struct {
    Loop loop;
    // Half of the second pass: Restart goes from 0 to 10 again, BackAndForth from 10 down to 0,
    // Onward from 10 up to 20.
    float half, end;  // after one and a half passes, and at the end of two
  } cases[] = {{Loop::Restart, 5, 10}, {Loop::BackAndForth, 5, 0}, {Loop::Onward, 15, 20}};
  for (const auto& [loop, half, last] : cases) {
    // The move starts from where the object stands, so each case needs it back at zero.
    object->SetLocalPosition({});
    ends = 0;
    Tween::MoveLocalX(object, 10, 1).Ease(Linear).Loops(2, loop).Then(end);
    RunFrames(45);
    EXPECT_NEAR(X(), half, 0.01f);
    RunFrames(15);
    EXPECT_NEAR(X(), last, 0.01f);
    // Then fires once for the whole tween, not once per pass.
    EXPECT_EQ(ends, 1);
  }
}

TEST_F(TweenTest, CanBePausedPlayedBothWaysAndKilled) {
  // Keep lets the handle be played again after the tween has run out.
  Tween slide = Tween::MoveLocalX(object, 10, 1).Ease(Linear).Keep().Then(end);
  slide.Pause();
  RunFrames(10);
  EXPECT_EQ(X(), 0);
  slide.Play();
  RunFrames(30);
  EXPECT_EQ(X(), 10);
  slide.PlayBackwards();
  RunFrames(15);
  EXPECT_NEAR(X(), 5, 0.01f);
  RunFrames(20);
  EXPECT_EQ(X(), 0);
  // Arriving back at the start does not count as an end.
  EXPECT_EQ(ends, 1);
  slide.Restart();
  RunFrames(3);
  slide.Complete();
  EXPECT_EQ(X(), 10);
  EXPECT_EQ(ends, 2);
  slide.Restart();
  // Restart writes nothing by itself: killed before the next frame, the tween leaves the object at
  // 10.
  slide.Kill();
  RunFrames(40);
  EXPECT_EQ(X(), 10);
  EXPECT_EQ(ends, 2);
  slide.Restart();
  slide.Kill();  // a finished handle may be kept and used
  EXPECT_FALSE(slide.Playing());
}

TEST_F(TweenTest, RealTimeGoesOnWhileTheGameStands) {
  Time::SetScale(0);
  Tween::MoveLocalX(object, 10, 0.2f).RealTime();
  Tween::Scale(object, 3, 0.2f);
  RunFrames(10);
  EXPECT_EQ(X(), 10);
  EXPECT_EQ(object->LocalScale().x, 1);
  // The scale belongs to the engine, not to this object, so it is put back.
  Time::SetScale(1);
}

TEST_F(TweenTest, TurnsTakeTheShorterWayUnlessTheySpin) {
  object->SetLocalEuler({0, 350, 0});
  Tween::RotateLocal(object, {0, 30, 0}, 1).Ease(Linear);
  RunFrames(15);
  // From 350 to 30 the shorter way is 40 degrees, and half of it leads to 370, which is 10.
  EXPECT_NEAR(object->LocalEuler().y, 10, 0.1f);
  object->SetLocalEuler({0, 0, 180});
  Tween::SpinLocal(object, {0, 0, 540}, 1).Ease(Linear);
  RunFrames(15);
  // The spin runs from 180 to 540 and is at 360 halfway; by the shorter way it would not move at
  // all, since 540 is the same turn as 180.
  EXPECT_NEAR(DeltaAngle(object->LocalEuler().z, 0), 0, 0.1f);
}

TEST_F(TweenTest, AStepMayEndItsOwnTweenOrItsTarget) {
  Tween::MoveLocalX(object, 1, 0.1f).OnStep([this] { Tween::KillAll(*object); }).Then(end);
  RunFrames(10);
  // With a duration of 0 the end comes at the first step, and the target is destroyed from within
  // it.
  Tween::MoveLocalX(object, 1, 0).Then([this] { object->DestroyNow(); });
  RunFrames(2);
  EXPECT_FALSE(object);
  EXPECT_EQ(ends, 0);
}

TEST_F(TweenTest, PathsPassTheirPointsAndTellTheirEnd) {
  const Ref<Path> path = object->Add<Path>();
  ASSERT_TRUE(FromText(TypeOf<std::vector<Vec3>>(), &path->points, "0,0,10; 10,0,10")) << "as scenes write it";
  path->duration = 2;
  path->ended.Add(*object, end);
  path->Play();
  // The object starts at zero, so both legs are 10 long and each takes one of the 2 seconds.
  RunFrames(30);
  EXPECT_TRUE(Near(object->Position(), {0, 0, 10}, 0.01f));
  RunFrames(30);
  EXPECT_TRUE(Near(object->Position(), {10, 0, 10}, 0.01f));
  EXPECT_EQ(ends, 1);
  path->Play();
  path->Kill();
  RunFrames(70);
  EXPECT_EQ(ends, 1);
}

TEST_F(TweenTest, AShakeEndsWhereItBegan) {
  object->SetLocalPosition({1, 2, 3});
  Tween::Shake(object, {0, 0.5f, 0}, 0.5f, 15);
  float highest = 0;
  // The shake lasts 15 frames; the 16th makes sure that it is over before the place is compared
  // exactly.
  for (int i = 0; i < 16; ++i) {
    RunFrames();
    highest = std::max(highest, std::abs(object->LocalPosition().y - 2));
  }
  EXPECT_GT(highest, 0.1f);
  EXPECT_EQ(object->LocalPosition(), Vec3(1, 2, 3));
}

}  // namespace
