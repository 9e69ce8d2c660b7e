// Texts for spans of time, chance, and small things that have no better place.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/TimeAction.h"
#include "engine/base/maths.h"

class SceneObject;

class UtilTool {
 public:
  enum class TimeType { 天 = 0, 时 = 1, 分 = 2, 秒 = 3 };

  // Seconds as text
  static std::string GetTimeString(int64_t slongtime);            // what is left: "1天3时", "2分5秒", "已结束"
  static std::string GetTimeLong(int64_t slongtime);              // "3小时", "60秒钟"
  static std::string ComputationTime(int64_t time);               // how long something holds: "3小时", "永久" below 0
  static std::string GetTimeFormat(int DiffTiem, TimeType type);  // "02:05"; with 时 "01:02:05"
  // The same kept in `nstring`; with 秒 only the seconds.
  static std::string GetTimeFormat(int DiffTiem, std::string& nstring, TimeType type);

  // Between two times, whichever is first
  static std::string GetStrDiffDateCeil(DateTime st, DateTime en);  // rounded up: "2天", "1分", "已过期"
  static std::string GetStrDiffDate(DateTime st, DateTime en);
  static std::string GetStrDiffDay(DateTime st, DateTime en);       // "剩余3天"
  static std::string GetStrTimeDiffDate(DateTime st, DateTime en);  // "2小时5分钟", the last hour in red
  static std::string GetStrTimeShow(int64_t itemExpiretime);        // until that Unix time: "2d", "5h", "1m"
  static int64_t GetDiffDateFromNow(std::string_view time);         // seconds since then, 0 in the future
  static bool TimeBetween(std::string_view time, std::string_view time1, std::string_view time2);  // neither end counts

  static bool Odds(float odds);  // in 10,000
  // From the smaller number up to the larger one, which is left out.
  static int randomNumber(int start, int end);
  // Different ones; the rest of the list is 0 when there are not enough.
  static std::vector<int> randomNumberNoRepeat(int start, int end, int count);

  static std::string GetAuthCode();  // none

  // Logs a fault of the running fight, with time and device.
  static std::string GetExceptionMsg(const std::exception* ex, std::string_view backStr);
  static void SetToLayer(SceneObject& object, std::string_view layer);  // and what is active below it
  static float Axis2Angle(Vec2 vec, bool inDegree = true);              // from straight up, positive to the right
};
