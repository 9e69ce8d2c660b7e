/*
 * Works out this month's sign-in state from two stored character properties and the reward table,
 * keeping nothing between calls. The date of the last signing decides whether the stored count
 * still holds. That count then marks the goal of each day and the progress of each series.
 */
#include "events/daily/MonthSign.h"

#include "core/TimeAction.h"
#include "data/CharacterService.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/RewardRows.h"
#include "data/Role.h"

namespace {

using Date = std::chrono::year_month_day;

Date DayOf(DateTime time) { return Date(std::chrono::floor<std::chrono::days>(time)); }

// "20004:20005" is for a man or a woman.
int ForOwnSex(std::string_view text, std::string_view between) {
  // A text with a single choice serves both; otherwise a Sex() of 1 takes the first and any other
  // value the second.
  const auto choices = Split(text, between);
  return ToInt(choices[Role::Sex() != 1 && choices.size() > 1 ? 1 : 0]);
}

}  // namespace

MonthSign MonthSign::Now() {
  constexpr int EveryMonth = 0;
  const Date now = DayOf(TimeAction::GetCurSysTime());
  MonthSign sign;
  // The day before counts for a signing that was made up for.
  const CharacterProperty last = CharacterService::GetCharacterProperty(ChaProperty::月签到);
  // If the time can't be parsed or lies in another month, count stays 0 and today false, which
  // makes day 1 the ready one.
  if (const auto time = TimeAction::Parse(last.OperateTime)) {
    const Date day = DayOf(*time);
    if (day.year() == now.year() && day.month() == now.month()) sign.count = ToInt(last.Value);
    sign.today = day == now && last.Param != "1";
  }
  // Last month's claims stand there until somebody signs in this one.
  const std::string claimed =
      sign.count ? CharacterService::GetCharacterProperty(ChaProperty::已领取月签到礼包).Value : std::string();
  const auto length = static_cast<int>(static_cast<unsigned>((now.year() / now.month() / std::chrono::last).day()));
  for (const SignReward& row : GameCache::SignReward) {
    const bool counts = row.Month == EveryMonth || row.Month == static_cast<int>(static_cast<unsigned>(now.month()));
    if (!counts || row.Days > length) continue;
    Goal& day = sign.days.emplace_back();
    day.id = row.Days;
    day.claimed = row.Days <= sign.count;
    // With count 4 and today unsigned, days 1 to 4 are claimed and day 5 is ready.
    day.now = row.Days == sign.count + 1 && !sign.today;
    day.text = Format("{}天", row.Days);
    day.rewards = {{ForOwnSex(row.Param1, ","), row.Itemdays > 0 ? 1 : row.Param2, row.Itemdays}};
    if (row.Continuous <= 0) continue;
    Goal& series = sign.series.emplace_back();
    series.id = row.Days;
    series.now = sign.count;
    series.aim = row.Days;
    // The semicolons on both sides make only whole numbers match: a search for ";7;" finds nothing
    // in ";17;".
    series.claimed = Contains(";" + claimed + ";", Format(";{};", row.Days));
    series.rewards = InGiftBag(row.Continuous);
  }
  std::ranges::sort(sign.days, {}, &Goal::id);
  return sign;
}
