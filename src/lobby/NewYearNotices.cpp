#include "lobby/NewYearNotices.h"

#include "core/GameCache.h"
#include "core/TimeAction.h"
#include "data/EventTimes.h"
#include "social/SystemAnnouncementShow.h"

static const RegisterComponent<NewYearNotices> registered;

namespace {

constexpr int Packets = 212;
constexpr std::string_view ComeAt = "60";  // "60,20:00:00"

int SecondOfDay() {
  const DateTime now = TimeAction::GetCurSysTime();
  const auto since = std::chrono::floor<std::chrono::seconds>(now - std::chrono::floor<std::chrono::days>(now));
  return static_cast<int>(since.count());
}

}  // namespace

std::optional<int> NewYearNotices::MinutesLeft(int secondOfDay) {
  std::optional<int> next;
  for (const ActivityCondition& row : GameCache::actConditions) {
    const auto fields = Split(row.Param, ",");
    if (row.Type != Packets || fields.size() < 2 || fields[0] != ComeAt) continue;
    const auto clock = Split(fields[1], ":");
    if (clock.size() != 3) continue;
    const int left = ToInt(clock[0]) * 3600 + ToInt(clock[1]) * 60 + ToInt(clock[2]) - secondOfDay;
    if (left >= 0 && (!next || left / 60 < *next)) next = left / 60;
  }
  return next;
}

Routine NewYearNotices::JudgePMDShow() {
  constexpr int First = 5;  // minutes before
  for (int told = -1;; co_await Seconds(1)) {
    const std::optional<int> left =
        RunningEvent(ActivityTimeType::春节活动) ? MinutesLeft(SecondOfDay()) : std::nullopt;
    if (left == told) continue;
    told = left.value_or(-1);
    if (left && *left <= First) ShowPMDUI(*left);
  }
}

void NewYearNotices::ShowPMDUI(int minutes) {
  SystemAnnouncementShow::Add(
      {.APlayTime = 1,
       .AContent = minutes ? Format("新年活动乐七天，大红包还有{}分钟来临，请各位做好准备哦。", minutes)
                           : "新年活动乐七天。大红包已经出现啦，快来抢吧"});
  SystemAnnouncementShow::Show();
}
