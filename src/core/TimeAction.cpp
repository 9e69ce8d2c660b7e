/*
 * Converts between Unix time and the device's local calendar, and does calendar sums on the
 * result. A DateTime carries no zone, so TimeStampToDateTime adds the zone's offset and
 * GetTimestamp takes it off again. GetCurSysTime starts from the synced server clock, DeviceTime
 * from the device's own.
 */
#include "core/TimeAction.h"

#include <ctime>

#include "core/SystemTime.h"
#include "engine/base/log.h"
#include "engine/base/text.h"

using namespace std::chrono;

DateTime TimeAction::TimeStampToDateTime(int64_t milliseconds) {
  // Rounds down, not towards zero, so moments before 1970 fall into the right second.
  const time_t seconds = floor<std::chrono::seconds>(std::chrono::milliseconds(milliseconds)).count();
  tm local{};
  localtime_r(&seconds, &local);
  // The offset is the one valid at that moment, summer time included; the milliseconds are kept.
  return DateTime(std::chrono::milliseconds(milliseconds) + std::chrono::seconds(local.tm_gmtoff));
}

DateTime TimeAction::UnixTimeStampToDateTime(int64_t seconds) { return TimeStampToDateTime(seconds * 1000); }

// Reads the local time as if it were UTC just to split it into fields, which mktime then takes as
// local time.
int64_t TimeAction::GetTimestamp(DateTime time) {
  const auto whole = floor<std::chrono::seconds>(time);
  const time_t asUtc = whole.time_since_epoch().count();
  tm parts{};
  gmtime_r(&asUtc, &parts);
  // Lets mktime find out whether summer time applies; gmtime_r has set this to 0.
  parts.tm_isdst = -1;
  return static_cast<int64_t>(mktime(&parts)) * 1000 + duration_cast<milliseconds>(time - whole).count();
}

int64_t TimeAction::GetTimeStamp(DateTime time) { return GetTimestamp(time); }
int TimeAction::GetUnixTimeStamp(DateTime time) { return static_cast<int>(GetTimestamp(time) / 1000); }

DateTime TimeAction::GetCurSysTime() { return TimeStampToDateTime(SystemTime::syncTimeMillis()); }
DateTime TimeAction::DeviceTime() {
  return TimeStampToDateTime(duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count());
}

std::optional<DateTime> TimeAction::Parse(std::string_view text) {
  text = Trim(text);
  // Servers write "08:00:00.0" as well.
  if (const size_t dot = text.rfind('.'); dot != text.npos && ParseInt(text.substr(dot + 1)))
    text = text.substr(0, dot);
  const std::vector<std::string_view> pieces = Split(text, "-/: T");
  // Pieces that are left out keep these values, so a date alone means midnight.
  int numbers[6] = {0, 1, 1, 0, 0, 0};
  if (pieces.size() < 3 || pieces.size() > 6) return {};
  for (size_t i = 0; i < pieces.size(); ++i) {
    const std::optional<int64_t> number = ParseInt(pieces[i]);
    if (!number || *number < 0 || *number > 9999) return {};
    numbers[i] = static_cast<int>(*number);
  }
  const auto [years, months, days, hour, minute, second] = numbers;
  const year_month_day date{year(years), month(static_cast<unsigned>(months)), day(static_cast<unsigned>(days))};
  // Refuses days that the calendar lacks, such as 30 February.
  if (!date.ok() || hour > 23 || minute > 59 || second > 59) return {};
  return DateTime(local_days(date)) + hours(hour) + minutes(minute) + seconds(second);
}

bool TimeAction::IsBetweenTime(DateTime startTime, DateTime endTime) {
  const DateTime now = GetCurSysTime();
  return startTime <= now && now <= endTime;
}

bool TimeAction::IsBetweenTime(std::string_view startTime, std::string_view endTime) {
  const std::optional<DateTime> start = Parse(startTime), end = Parse(endTime);
  if (!start || !end) LogWarning("no time: \"{}\" to \"{}\"", startTime, endTime);
  return start && end && IsBetweenTime(*start, *end);
}

int TimeAction::GetWeekOfMonth(DateTime time) {
  const year_month_day date(floor<days>(time));
  // Days of the month's first week that belong to the month before. May 2026 begins on a Friday,
  // so this is 4: Sunday the 3rd gives 6 / 7 + 1 = 1, Monday the 4th 7 / 7 + 1 = 2.
  const unsigned before = weekday(local_days(date.year() / date.month() / 1)).iso_encoding() - 1;
  return static_cast<int>((static_cast<unsigned>(date.day()) + before - 1) / 7 + 1);
}

DateTime TimeAction::GetTargetTimeForDaysOfWeek(DateTime curTime, int vDaysOfWeek, std::string_view vTimeOfDay,
                                                bool forward) {
  int clock[3] = {0, 0, 0};
  const std::vector<std::string_view> pieces = Split(vTimeOfDay, ":");
  for (size_t i = 0; i < std::min<size_t>(pieces.size(), 3); ++i) clock[i] = ToInt(pieces[i]);
  const local_days today = floor<days>(curTime);
  const int weekdayNow = static_cast<int>(weekday(today).iso_encoding());
  const DateTime sameWeek =
      today + days(vDaysOfWeek - weekdayNow) + hours(clock[0]) + minutes(clock[1]) + seconds(clock[2]);
  const bool reached = sameWeek <= curTime;
  // On a Wednesday, `forward` gives this week's Monday but last week's Friday; without it, next
  // Monday and this Friday. A moment equal to curTime counts as reached.
  return forward == reached ? sameWeek : sameWeek + weeks(forward ? -1 : 1);
}
