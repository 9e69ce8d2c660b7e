/*
 * Answers questions about events from two tables of GameCache: actTimes says when an event runs
 * and which conditions it lists, actConditions holds the parameters of a condition. Runs is the
 * common test of time behind RunningEvent, DoubleExperience and GiftRebate. Columns that are
 * missing or can't be read lead to a neutral answer such as false, 1 or an empty text.
 */
#include "data/EventTimes.h"

#include "core/TimeAction.h"
#include "core/UtilTool.h"
#include "data/GameCache.h"

bool Runs(const ActivityTime& row) { return TimeAction::IsBetweenTime(row.StartTime, row.EndTime); }

// The pointer leads into GameCache::actTimes itself, so it mustn't be kept across a refill of that
// table.
const ActivityTime* RunningEvent(ActivityTimeType type) {
  const auto found = std::ranges::find_if(
      GameCache::actTimes, [type](const ActivityTime& row) { return row.Type == static_cast<int>(type) && Runs(row); });
  return found == GameCache::actTimes.end() ? nullptr : &*found;
}

// "1;101,102": only the second part counts where there are two.
std::vector<int> ListedConditions(const ActivityTime& row) {
  // "1;101,102" gives 101 and 102, and "101" without a semicolon gives 101. Parts that aren't
  // numbers are dropped.
  const auto parts = Split(row.Subactivity, ";");
  std::vector<int> types;
  for (const std::string_view type : Split(parts[parts.size() > 1 ? 1 : 0], Commas))
    if (const auto number = ParseInt(type)) types.push_back(static_cast<int>(*number));
  return types;
}

// "61,1,2,12:00:00-14:00:00": every day at that time.
bool DoubleExperience() {
  const auto type = static_cast<int>(ActivityType::双倍活动);
  constexpr size_t Times = 3;
  const auto lists = [type](const ActivityTime& row) {
    const std::vector<int> types = ListedConditions(row);
    return Runs(row) && std::ranges::count(types, type) > 0;
  };
  // Two things must hold before the hour counts: the condition has a row, and an event that runs
  // now lists it.
  const auto row = std::ranges::find(GameCache::actConditions, type, &ActivityCondition::Type);
  if (row == GameCache::actConditions.end() || std::ranges::none_of(GameCache::actTimes, lists)) return false;
  const auto fields = Split(row->Param, ",");
  // Start and end give three numbers each, so anything but six means no valid window, also when
  // the fourth field is missing.
  const auto clock = Split(fields.size() > Times ? fields[Times] : std::string_view(), "-:");
  if (clock.size() != 6) return false;
  // For 12:00:00-14:00:00, second(0) is 43200 and second(3) is 50400. Both ends belong to the
  // window, which has to lie within one day.
  const auto second = [&](size_t i) { return ToInt(clock[i]) * 3600 + ToInt(clock[i + 1]) * 60 + ToInt(clock[i + 2]); };
  const DateTime now = TimeAction::GetCurSysTime();
  const auto today = std::chrono::floor<std::chrono::seconds>(now - std::chrono::floor<std::chrono::days>(now)).count();
  return today >= second(0) && today <= second(3);
}

// "78,80": 80 percent.
float GiftRebate() {
  if (!RunningEvent(ActivityTimeType::情人节活动)) return 1;
  // "78,80" gives 0.8. Without the row or its second field the full price stays.
  const auto row = std::ranges::find(GameCache::actConditions, static_cast<int>(ActivityType::情人节赠送打折),
                                     &ActivityCondition::Type);
  const auto fields =
      Split(row == GameCache::actConditions.end() ? std::string_view() : std::string_view(row->Param), ",");
  return fields.size() > 1 ? static_cast<float>(ToInt(fields[1])) / 100 : 1;
}

std::string EventDate(DateTime time) {
  const std::chrono::year_month_day day(std::chrono::floor<std::chrono::days>(time));
  return Format("{:D4}.{:D2}.{:D2}", static_cast<int>(day.year()), static_cast<unsigned>(day.month()),
                static_cast<unsigned>(day.day()));
}

std::string EventDates(const ActivityTime& row) {
  const std::optional<DateTime> start = TimeAction::Parse(row.StartTime), end = TimeAction::Parse(row.EndTime);
  return start && end ? EventDate(*start) + " ~ " + EventDate(*end) : std::string();
}

std::optional<DateTime> RaceClaimEnd(const ActivityTime& race) {
  constexpr double Day = 86400000;
  const auto parts = Split(race.Subactivity, ";");
  const std::optional<DateTime> end = TimeAction::Parse(race.EndTime);
  if (!end) return {};
  // "1;3" adds 3 * 86400000 = 259200000 milliseconds. Going through a double lets parts of a day
  // count too.
  return *end + std::chrono::milliseconds(std::llround(Day * ToFloat(parts[parts.size() > 1 ? 1 : 0])));
}

std::string EventTimeLeft(const ActivityTime& row) {
  const std::optional<DateTime> end = TimeAction::Parse(row.EndTime);
  // Once the event is over, both arguments are its end, so the difference is zero and not
  // negative.
  return end ? UtilTool::GetStrTimeDiffDate(std::min(TimeAction::GetCurSysTime(), *end), *end) : std::string();
}
