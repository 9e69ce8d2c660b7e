// Texts for times, and small calculations of the fight.
#include <gmock/gmock.h>

#include "core/Bezier.h"
#include "core/IntArrayUtil.h"
#include "core/MathUtil.h"
#include "core/PropertyUtil.h"
#include "core/SettingUtil.h"
#include "core/UtilTool.h"
#include "engine/physics/physics.h"
#include "engine/scene/object.h"
#include "tests/Fixture.h"

namespace {

using namespace std::chrono;
using Time = UtilTool::TimeType;

// For texts that are known to be readable, since it takes the value without asking whether there
// is one.
DateTime At(const char* text) { return TimeAction::Parse(text).value(); }

TEST(TimeTexts, OfSeconds) {
  struct Case {
    int64_t seconds;
    const char *left, *length, *validity;
  };
  // The columns differ at the borders: GetTimeLong changes to the next unit only above a full one,
  // so 3600 is still 60 minutes and 86400 still 24 hours, while ComputationTime changes exactly
  // there. Below zero the same number means over, a negative length, or without end.
  const Case cases[] = {{-5, "已结束", "-5秒钟", "永久"},    {0, "已结束", "0秒钟", ""},
                        {59, "59秒", "59秒钟", "59秒"},      {61, "1分1秒", "1分钟", "1分钟"},
                        {3600, "1时0分", "60分钟", "1小时"}, {3725, "1时2分", "1小时", "1小时"},
                        {86400, "1天0时", "24小时", "1天"},  {90061, "1天1时", "1天", "1天"}};
  for (const auto& [seconds, left, length, validity] : cases) {
    EXPECT_EQ(UtilTool::GetTimeString(seconds), left) << seconds;
    EXPECT_EQ(UtilTool::GetTimeLong(seconds), length) << seconds;
    EXPECT_EQ(UtilTool::ComputationTime(seconds), validity) << seconds;
  }
  std::string kept;
  // 3725 seconds are 1 hour, 2 minutes and 5 seconds. Starting at minutes drops the hour and
  // doesn't add it to them.
  EXPECT_EQ(UtilTool::GetTimeFormat(3725, Time::时), "01:02:05");
  EXPECT_EQ(UtilTool::GetTimeFormat(3725, Time::分), "02:05");
  EXPECT_EQ(UtilTool::GetTimeFormat(3725, kept, Time::秒), "05");
  // Both calls get the same string, and this one has to give the text of the call before.
  EXPECT_EQ(UtilTool::GetTimeFormat(3725, kept, Time::天), "05");
}

TEST(TimeTexts, BetweenTwoTimes) {
  struct Case {
    int64_t milliseconds;
    const char *up, *down, *days, *two;
  };
  // 125000 ms are 2 minutes and 5 seconds: rounded up 3 minutes, rounded down 2. Below one minute
  // even the lower one says 1. Days round up, so one second more than two days leaves three.
  const Case cases[] = {
      {0, "已过期", "已过期", "已过期", "已过期"},
      {59500, "1分", "1分", "剩余1天", "59秒"},
      {125000, "3分", "2分", "剩余1天", "<color=#FF0000>2分钟5秒</Color>"},
      {3660000, "2时", "1时", "剩余1天", "1小时1分钟"},
      {172800000, "2天", "2天", "剩余2天", "2天0小时"},
      {172801000, "3天", "2天", "剩余3天", "2天0小时"},
  };
  const DateTime start = At("2026-05-01 08:00:00");
  for (const auto& [length, up, down, days, two] : cases) {
    const DateTime end = start + milliseconds(length);
    // Mind the order: this one takes the end first, the three below take the start first.
    EXPECT_EQ(UtilTool::GetStrDiffDateCeil(end, start), up) << length;
    EXPECT_EQ(UtilTool::GetStrDiffDate(start, end), down) << length;
    EXPECT_EQ(UtilTool::GetStrDiffDay(start, end), days) << length;
    EXPECT_EQ(UtilTool::GetStrTimeDiffDate(start, end), two) << length;
  }
  EXPECT_TRUE(UtilTool::TimeBetween("2026-05-01 08:00:01", "2026-05-01 08:00:00", "2026-05-01 08:00:02"));
  // The lower limit itself is already outside.
  EXPECT_FALSE(UtilTool::TimeBetween("2026-05-01 08:00:00", "2026-05-01 08:00:00", "2026-05-01 08:00:02"));
  for (const char* const text : {"", "gestern", "2026-13-01", "2026-02-30 08:00:00", "2026-05-01 25:00:00"})
    EXPECT_FALSE(TimeAction::Parse(text)) << text;
  // Slashes, single digits, missing seconds and a fraction are all accepted.
  EXPECT_EQ(TimeAction::Parse("2026-05-01 08:00:00.0"), At("2026/5/1 8:00"));
}

TEST(Calendar, WeeksAndWeekdays) {
  // March 2026 begins on a Sunday, June on a Monday.
  const std::pair<const char*, int> weeks[] = {{"2026-03-01", 1}, {"2026-03-02", 2}, {"2026-03-08", 2},
                                               {"2026-03-09", 3}, {"2026-06-07", 1}, {"2026-06-08", 2}};
  // Weeks begin on Monday. The Sunday of 1 March is therefore a week by itself and the 2nd is in
  // week 2, while in June the first week is full and lasts to the 7th.
  for (const auto& [day, week] : weeks) EXPECT_EQ(TimeAction::GetWeekOfMonth(At(day)), week) << day;

  const DateTime saturday = At("2026-06-06 15:10:00");
  struct Case {
    const char* clock;
    bool last;
    const char* expected;
  };
  // With last set, the answer is the latest such time that isn't after the given one, otherwise
  // the next one after it. The same minute shows the border: 15:10 itself is the last, and the
  // next is a week later. At 16 o'clock on this Saturday is still to come, so the last was on 30
  // May.
  const Case cases[] = {{"14:30", true, "2026-06-06 14:30:00"},    {"14:30", false, "2026-06-13 14:30:00"},
                        {"15:10:00", true, "2026-06-06 15:10:00"}, {"15:10:00", false, "2026-06-13 15:10:00"},
                        {"16", true, "2026-05-30 16:00:00"},       {"16", false, "2026-06-06 16:00:00"}};
  for (const auto& [clock, last, expected] : cases)
    EXPECT_EQ(TimeAction::GetTargetTimeForDaysOfWeek(saturday, 6, clock, last), At(expected)) << clock << last;
  EXPECT_EQ(TimeAction::TimeStampToDateTime(TimeAction::GetTimestamp(saturday)), saturday);
}

TEST(Numbers, TravelInHundredths) {
  // Cut towards zero, not rounded: -123.9 becomes -123.
  EXPECT_EQ(IntArrayUtil::FloatToInt100Multiple(-1.239f), -123);
  EXPECT_EQ(IntArrayUtil::FloatToShor100Multiple(0.29f), 29);
  // 40000 doesn't fit into 16 bits with a sign and wraps to 40000 - 65536 = -25536.
  EXPECT_EQ(IntArrayUtil::FloatToShor100Multiple(400), -25536);
  EXPECT_FLOAT_EQ(IntArrayUtil::Int100MultipleToFloat(1234), 12.34f);
  // Asks for more numbers than the range holds; the call has to end and still give five. The next
  // line shows that the upper limit is left out.
  EXPECT_THAT(UtilTool::randomNumberNoRepeat(0, 3, 5), testing::SizeIs(5));
  EXPECT_THAT(UtilTool::randomNumberNoRepeat(4, 7, 3), testing::UnorderedElementsAre(4, 5, 6));
}

TEST(Geometry, OnTheGround) {
  // One corner is raised and the points are at height 99, because height mustn't matter. Of two
  // opposite edges, z = 0 belongs to the area and z = 10 doesn't.
  const Vec3 square[] = {{0, 0, 0}, {10, 5, 0}, {10, 0, 10}, {0, 0, 10}};
  struct Case {
    float x, z;
    bool inside;
  };
  for (const auto& [x, z, inside] : {Case{5, 5, true}, {-1, 5, false}, {11, 5, false}, {5, 0, true}, {5, 10, false}})
    EXPECT_EQ(MathUtil::IsInPolygon({x, 99, z}, square), inside) << x << " " << z;
  EXPECT_FALSE(MathUtil::IsInPolygon({}, {}));
  // Beyond the far end the distance is still that to the endless line, but a point before the
  // start gives -100.
  EXPECT_FLOAT_EQ(MathUtil::distanceToLine({15, 0, 4}, {0, 0, 0}, {10, 0, 0}), 4);
  EXPECT_FLOAT_EQ(MathUtil::distanceToLine({-1, 0, 0.5f}, {0, 0, 0}, {10, 0, 0}), -100);
  // Angles run up to 360 instead of turning negative, so left is 270. About 5 degrees already
  // count as 0, and a direction without length gives 90.
  EXPECT_FLOAT_EQ(TransformUtil::RotateAngle(Forward, -Right), 270);
  EXPECT_FLOAT_EQ(TransformUtil::RotateAngle(Forward, {0.087f, 0, 0.996f}), 0);
  EXPECT_FLOAT_EQ(TransformUtil::RotateAngle({}, Forward), 90);
  // The two middle points are offsets from their ends, so the last handle lies at (10, 3, 0).
  // Halfway, x = (3 * 10 + 10) / 8 = 5 and y = (3 * 3 + 3 * 3) / 8 = 2.25.
  Bezier curve{{0, 0, 0}, {0, 3, 0}, {0, 3, 0}, {10, 0, 0}};
  EXPECT_TRUE(Near(curve.GetPointAtTime(0.5f), {5, 2.25f, 0}));
  EXPECT_EQ(SettingUtil::crossHairRayLayer, 2365720576u);
  EXPECT_EQ(SettingUtil::monsterMoveRayLayer, 423368960u);
}

TEST(PropertyUtil, TellsOfEachEndOnce) {
  PropertyUtil ink;
  std::string told;
  ink.FullCallBack = [&] { told += "full "; };
  ink.ZeroCallBack = [&] { told += "zero "; };
  ink.OtherCallBack = [&] { told += "other "; };
  ink.ChangeCallBack = [&] { told += std::to_string(static_cast<int>(ink.Cur)) + " "; };
  ink.Max = 100;
  ink.Cur = 90;
  // 90 + 20 is told as 110 and then limited to 100, which is why -30 leads to 70. Adding 0 tells
  // nothing. The last step is told as -80, before the limit applies.
  for (const float change : {20.0f, 0.0f, -30.0f, -150.0f}) ink.Add(change);
  EXPECT_EQ(told, "110 full 70 other -80 zero ");
}

class SceneHelpers : public ClientTest {};
TEST_F(SceneHelpers, TurnObjectsAndLayers) {
  const Ref<SceneObject> object = SceneObject::Make("a");
  // The height of 3 is ignored; only the direction on the ground turns the object.
  TransformUtil::RotateTransformToDirection(*object, {5, 3, 0});
  EXPECT_NEAR(object->LocalEuler().y, 90, 0.01f);
  TransformUtil::RotateTransformToDirection(*object, {-5, 0, 0});
  EXPECT_NEAR(object->LocalEuler().y, 270, 0.01f);
  // True switches the collisions between these layers off, not on.
  SettingUtil::SetPlayerAndNetuareCollider(true);
  EXPECT_FALSE(Physics::LayersMeet(SettingUtil::neutralObjectLayer, SettingUtil::enemyFishLayer));
  SettingUtil::SetPlayerAndNetuareCollider(false);
  EXPECT_TRUE(Physics::LayersMeet(SettingUtil::neutralObjectLayer, SettingUtil::enemyFishLayer));
}

}  // namespace
