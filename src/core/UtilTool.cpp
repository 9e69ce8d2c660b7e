/*
 * Mostly turns lengths of time into short Chinese texts, beside helpers for random numbers,
 * layers, angles and error reports. The texts come in two families: some take a count of seconds
 * and split it with Span or by division, others take two moments and work on the distance that
 * Between gives. The families differ in their units, rounding and words for zero, so one can't
 * simply stand in for another.
 */
#include "core/UtilTool.h"

#include "core/Debuger.h"
#include "core/SettingUtil.h"
#include "core/SystemTime.h"
#include "engine/base/guard.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/device/device.h"
#include "engine/scene/object.h"

using namespace std::chrono;

namespace {

constexpr int64_t Minute = 60, Hour = 60 * Minute, Day = 24 * Hour;

// Days are the total, the rest are remainders: 90061 seconds are 1 day, 1 hour, 1 minute and 1
// second.
struct Span {
  int64_t days, hours, minutes, seconds;
  explicit Span(int64_t all)
      : days(all / Day), hours(all / Hour % 24), minutes(all / Minute % 60), seconds(all % Minute) {}
};

// The distance without a sign, so the order of the two moments makes no difference to the texts
// built on it.
milliseconds Between(DateTime a, DateTime b) { return a < b ? b - a : a - b; }

// The largest unit that fits once, or a minute for anything shorter.
std::string OneUnit(milliseconds time, bool roundUp) {
  struct Unit {
    milliseconds length;
    const char* name;
  };
  // Must run from the longest to the shortest, since the first unit that fits is taken. Rounding
  // up adds a millisecond less than one unit before the division: 90 minutes become 2时, or 1时 when
  // rounding down, while exactly one hour stays 1时.
  constexpr Unit Units[] = {{days(1), "天"}, {hours(1), "时"}, {minutes(1), "分"}};
  for (const auto& [length, name] : Units)
    if (time >= length)
      return Format("{}{}", (time + (roundUp ? length - milliseconds(1) : milliseconds(0))) / length, name);
  return time >= seconds(1) ? "1分" : "已过期";
}

}  // namespace

std::string UtilTool::GetTimeString(int64_t slongtime) {
  // Negative lengths count as 0 and so read as ended.
  const Span time(std::max<int64_t>(slongtime, 0));
  if (time.days) return Format("{}天{}时", time.days, time.hours);
  if (time.hours) return Format("{}时{}分", time.hours, time.minutes);
  if (time.minutes) return Format("{}分{}秒", time.minutes, time.seconds);
  return time.seconds ? Format("{}秒", time.seconds) : "已结束";
}

std::string UtilTool::GetTimeLong(int64_t slongtime) {
  // A unit must be exceeded, not just reached: 3600 seconds give 60分钟, whereas ComputationTime
  // gives 1小时.
  if (slongtime > Day) return Format("{}天", slongtime / Day);
  if (slongtime > Hour) return Format("{}小时", slongtime / Hour);
  if (slongtime > Minute) return Format("{}分钟", slongtime / Minute);
  return Format("{}秒钟", slongtime);
}

std::string UtilTool::ComputationTime(int64_t time) {
  // Below zero stands for no end at all, and zero gives an empty text.
  if (time < 0) return "永久";
  if (time == 0) return "";
  if (time < Minute) return Format("{}秒", time);
  if (time < Hour) return Format("{}分钟", time / Minute);
  if (time < Day) return Format("{}小时", time / Hour);
  return Format("{}天", time / Day);
}

std::string UtilTool::GetTimeFormat(int DiffTiem, TimeType type) {
  const Span time(DiffTiem);
  if (type == TimeType::天) return "";
  // Hours are the total here, not the remainder in Span, so 90061 seconds show as 25:01:01.
  if (type == TimeType::时) return Format("{:D2}:{:D2}:{:D2}", DiffTiem / Hour, time.minutes, time.seconds);
  return Format("{:D2}:{:D2}", time.minutes, time.seconds);
}

// With 天 the caller's text stays as it was; the return value repeats what nstring holds
// afterwards.
std::string UtilTool::GetTimeFormat(int DiffTiem, std::string& nstring, TimeType type) {
  if (type == TimeType::秒)
    nstring = Format("{:D2}", Span(DiffTiem).seconds);
  else if (type != TimeType::天)
    nstring = GetTimeFormat(DiffTiem, type);
  return nstring;
}

std::string UtilTool::GetStrDiffDateCeil(DateTime st, DateTime en) { return OneUnit(Between(st, en), true); }
std::string UtilTool::GetStrDiffDate(DateTime st, DateTime en) { return OneUnit(Between(st, en), false); }

std::string UtilTool::GetStrDiffDay(DateTime st, DateTime en) {
  const milliseconds time = Between(st, en);
  // A day that has begun counts in full, so one second left still gives 1 day.
  return time < seconds(1) ? "已过期" : Format("剩余{}天", ceil<days>(time).count());
}

std::string UtilTool::GetStrTimeDiffDate(DateTime st, DateTime en) {
  const Span time(floor<seconds>(Between(st, en)).count());
  if (time.days) return Format("{}天{}小时", time.days, time.hours);
  if (time.hours) return Format("{}小时{}分钟", time.hours, time.minutes);
  if (time.minutes) return Format("<color=#FF0000>{}分钟{}秒</Color>", time.minutes, time.seconds);
  return time.seconds ? Format("{}秒", time.seconds) : "已过期";
}

std::string UtilTool::GetStrTimeShow(int64_t itemExpiretime) {
  // Both are plain Unix seconds without the zone's offset, which is fine because just their
  // difference is used.
  const DateTime now{seconds(SystemTime::syncTimeSecond())}, end{seconds(itemExpiretime)};
  std::string text = GetStrDiffDateCeil(now, end);
  // The text for an expired item contains none of these units and passes unchanged.
  for (const auto& [unit, letter] : {std::pair("天", "d"), {"时", "h"}, {"分", "m"}})
    text = Replace(std::move(text), unit, letter);
  return text;
}

int64_t UtilTool::GetDiffDateFromNow(std::string_view time) {
  const std::optional<DateTime> then = TimeAction::Parse(time);
  // Gives 0 for a moment still to come as well as for unreadable text. It measures by the device's
  // clock, not the server's.
  return then ? std::max<int64_t>(floor<seconds>(TimeAction::DeviceTime() - *then).count(), 0) : 0;
}

bool UtilTool::TimeBetween(std::string_view time, std::string_view time1, std::string_view time2) {
  const auto middle = TimeAction::Parse(time), start = TimeAction::Parse(time1), end = TimeAction::Parse(time2);
  // Both ends are excluded, unlike in TimeAction::IsBetweenTime.
  return middle && start && end && *start < *middle && *middle < *end;
}

// The odds are out of ten thousand: 2500 is about one in four.
bool UtilTool::Odds(float odds) { return static_cast<float>(Random::Range(0, 10000)) <= odds; }

int UtilTool::randomNumber(int start, int end) { return Random::Range(std::min(start, end), std::max(start, end)); }

std::vector<int> UtilTool::randomNumberNoRepeat(int start, int end, int count) {
  std::vector<int> numbers;
  // The cap at end - start keeps the loop below from looking for more different numbers than the
  // range has.
  const auto wanted = static_cast<size_t>(std::max(std::min(end - start, count), 0));
  while (numbers.size() < wanted)
    if (const int number = Random::Range(start, end); std::ranges::find(numbers, number) == numbers.end())
      numbers.push_back(number);
  // Pads with zeros up to count: from 1 to 4 with count 5, three numbers are drawn and two zeros
  // follow.
  numbers.resize(static_cast<size_t>(std::max(count, 0)));
  return numbers;
}

std::string UtilTool::GetAuthCode() { return {}; }

void UtilTool::SetToLayer(SceneObject& object, std::string_view layer) {
  // A name that LayerNamed doesn't know puts the object and those below it on layer 0.
  const int number = SettingUtil::LayerNamed(layer);
  object.SetLayer(number);
  object.Walk([&](SceneObject& below) { return below.SetLayer(number), true; }, false);
}

float UtilTool::Axis2Angle(Vec2 vec, bool inDegree) {
  // With x first, the angle is measured from the y axis towards x: (0, 1) gives 0, (1, 0) gives 90
  // degrees and (-1, 0) gives -90.
  const float angle = std::atan2(vec.x, vec.y);
  return inDegree ? glm::degrees(angle) : angle;
}

std::string UtilTool::GetExceptionMsg(const std::exception* ex, std::string_view backStr) {
  const DateTime now = TimeAction::DeviceTime();
  const year_month_day date(floor<days>(now));
  const hh_mm_ss clock(floor<seconds>(now) - floor<days>(now));
  std::string report =
      Format("********{}**********\n【出现时间】：{}/{}/{} {:D2}:{:D2}:{:D2}\n", backStr, static_cast<int>(date.year()),
             static_cast<unsigned>(date.month()), static_cast<unsigned>(date.day()), clock.hours().count(),
             clock.minutes().count(), clock.seconds().count());
  // Without an exception, backStr takes the place of type and message. The typeid of the
  // dereferenced pointer names the thrown class, not its base.
  if (ex)
    report += Format("【异常类型】：{}\n【异常信息】：{}\n【graphicsDeviceName】：{}\n【deviceName】：{}\n",
                     ClassName(typeid(*ex)), ex->what(), Device::GraphicsName(), Device::Name());
  else
    report += Format("【未处理异常】：{}\n", backStr);
  report += "************************\n";
  // The report goes in as an argument, so braces in an exception's message aren't read as
  // placeholders.
  Debuger::LogError("{}", report);
  return report;
}
