// Dates and times of day, as the player's calendar shows them.
#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <string_view>

// A date and a time of day in the device's time zone.
using DateTime = std::chrono::local_time<std::chrono::milliseconds>;

class TimeAction {
 public:
  static DateTime GetCurSysTime();  // the server's clock
  static DateTime DeviceTime();
  static int64_t GetTimestamp(DateTime time);  // Unix time in milliseconds
  static int64_t GetTimeStamp(DateTime time);
  static int GetUnixTimeStamp(DateTime time);
  static DateTime TimeStampToDateTime(int64_t milliseconds);
  static DateTime UnixTimeStampToDateTime(int64_t seconds);

  // "2026-05-01 08:00:00", also with "/" between the numbers, and with a part of the time or none.
  static std::optional<DateTime> Parse(std::string_view text);
  // Both ends count. False when a text is no time.
  static bool IsBetweenTime(DateTime startTime, DateTime endTime);
  static bool IsBetweenTime(std::string_view startTime, std::string_view endTime);

  // From 1; weeks begin on Monday.
  static int GetWeekOfMonth(DateTime time);
  // The last such moment up to now (`forward`), or the next one after it. Monday is 1, the time of day "20:30".
  static DateTime GetTargetTimeForDaysOfWeek(DateTime curTime, int vDaysOfWeek, std::string_view vTimeOfDay,
                                             bool forward);
};
