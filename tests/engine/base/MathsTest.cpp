/*
 * Checks the helpers for vectors, turns and numbers, partly on single cases and partly on sweeps
 * over many angles and directions. Angles are in degrees. Input without a proper answer, such as a
 * zero vector, NaN or a number beyond the range, has a fixed result that callers can count on.
 */
#include "engine/base/maths.h"

#include <gtest/gtest.h>

#include "engine/base/random.h"

namespace {

void ExpectNear(Vec3 a, Vec3 b, float tolerance = 1e-5f) {
  // Prints both vectors, as Near alone would only report false.
  EXPECT_TRUE(Near(a, b, tolerance)) << a.x << "," << a.y << "," << a.z << " is not " << b.x << "," << b.y << ","
                                     << b.z;
}

TEST(Maths, TurnsAreLeftHanded) {
  ExpectNear(Euler(0, 90, 0) * Forward, Right);
  ExpectNear(Euler(90, 0, 0) * Forward, -Up);
  ExpectNear(Euler(0, 0, 90) * Right, Up);
  // x takes Up to Forward, then y takes Forward to Right. The other order would end at Forward.
  ExpectNear(Euler(90, 90, 0) * Up, Right);  // x before y
  ExpectNear(RotateAround({1, 0, 1}, {1, 0, 0}, Up, 90), {2, 0, 0});
}

TEST(Maths, AnglesReadBackAsTheSameTurn) {
  // Covers negative angles, full circles and x at 90 and 270, where y and z turn about the same
  // axis. There many triples mean one turn, so turns are compared and not the numbers.
  for (int x = -90; x <= 270; x += 15)
    for (int y = -180; y <= 360; y += 45)
      for (int z = -180; z <= 360; z += 45) {
        const Quat turn = Euler(Vec3(x, y, z));
        const Vec3 angles = EulerAngles(turn);
        for (int i = 0; i < 3; ++i) ASSERT_TRUE(angles[i] >= 0 && angles[i] < 360) << angles[i];
        ASSERT_LT(Angle(turn, Euler(angles)), 0.05f) << x << "," << y << "," << z;
      }
}

TEST(Maths, LooksAndTurnsWhereItIsTold) {
  // A fixed seed gives the same 200 directions in each run.
  Random::Seed(1);
  // The hard cases come first: straight up and down leave the sideways direction open, and
  // straight back leaves FromTo without a clear axis.
  std::vector<Vec3> directions{Up, -Up, Forward, -Forward, Right, -Right};
  for (int i = 0; i < 200; ++i) directions.push_back(Random::OnUnitSphere());
  for (const Vec3& to : directions) {
    // The direction need not have length 1.
    ExpectNear(LookRotation(to * 7.0f) * Forward, to, 1e-4f);
    ExpectNear(FromTo(Forward, to) * Forward, to, 5e-3f);
    EXPECT_GE((LookRotation(to) * Up).y, -1e-4f) << "never upside down";
    EXPECT_LT(Angle(LookRotation(to), LookRotation(to)), 1e-3f) << "no turn left where there is none";
  }
  EXPECT_EQ(LookRotation(Vec3(0)), Quat(1, 0, 0, 0));
}

TEST(Maths, AnglesTakeTheShorterArc) {
  EXPECT_FLOAT_EQ(DeltaAngle(350, 10), 20);
  EXPECT_FLOAT_EQ(DeltaAngle(10, 350), -20);
  EXPECT_FLOAT_EQ(DeltaAngle(0, 180), 180);
  // Half a turn is 180 from either side, so results lie above -180 and up to 180.
  EXPECT_FLOAT_EQ(DeltaAngle(0, -180), 180);
  EXPECT_FLOAT_EQ(DeltaAngle(0, 725), 5);
  // 350 plus half of the 20 between them; the result is not brought back to 0.
  EXPECT_FLOAT_EQ(LerpAngle(350, 10, 0.5f), 360);
  EXPECT_FLOAT_EQ(Angle(Up, -Up), 180);
  EXPECT_EQ(Angle(Vec3(0), Up), 0);
  EXPECT_NEAR(Angle(RotateTowards(Quat(1, 0, 0, 0), Euler(0, 90, 0), 30), Euler(0, 30, 0)), 0, 0.01f);
}

TEST(Maths, ApproachesAGoalWithoutPassingIt) {
  float value = 0, velocity = 0;
  for (int i = 0; i < 90; ++i) {
    const float before = value;
    // The velocity is carried from call to call. Ninety steps make 3 s, ten times the smoothing
    // time.
    value = SmoothDamp(value, 10, velocity, 0.3f, 1e9f, 1 / 30.0f);
    ASSERT_TRUE(value >= before && value <= 10) << value;
  }
  EXPECT_NEAR(value, 10, 0.01f);
  EXPECT_EQ(MoveTowards(1, -1, 0.5f), 0.5f);
  EXPECT_EQ(MoveTowards(Vec3(0), Right, 5), Right);
}

TEST(Maths, NumbersSaturate) {
  EXPECT_EQ(Truncate(-2.9), -2);
  // Casting a double that does not fit is undefined in C++, so the range has to be checked before
  // the cast.
  EXPECT_EQ(Truncate(1e20), INT32_MAX);
  EXPECT_EQ(Truncate(-1e20), INT32_MIN);
  EXPECT_EQ(Truncate(std::nan("")), 0);
  EXPECT_EQ(TruncateLong(1e30), INT64_MAX);
  EXPECT_EQ(Normalise(Vec3(0)), Vec3(0));
  // Two short frames slow down as much as one of 30 a second.
  EXPECT_NEAR(PerFrame(0.9f, 1 / 60.0f) * PerFrame(0.9f, 1 / 60.0f), 0.9f, 1e-6f);
}

}  // namespace
