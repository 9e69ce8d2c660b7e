/*
 * Counts down to the next red packets in the lobby's announcements while the New Year event runs.
 * Enabling the component starts one routine: it asks SecondsLeft for the nearest moment in the
 * activity table, sleeps until a whole minute before it, and then announces once a minute down to
 * zero. One run serves one moment only.
 */
#include "lobby/NewYearNotices.h"

#include "core/Debuger.h"
#include "core/TimeAction.h"
#include "data/EventTimes.h"
#include "data/GameCache.h"
#include "ui/SystemAnnouncementShow.h"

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

std::optional<int> NewYearNotices::SecondsLeft(int secondOfDay) {
  std::optional<int> next;
  for (const ActivityCondition& row : GameCache::actConditions) {
    const auto fields = Split(row.Param, ",");
    if (row.Type != Packets || fields.size() < 2 || fields[0] != ComeAt) continue;
    const auto clock = Split(fields[1], ":");
    if (clock.size() != 3) continue;
    // At 19:52:30, second 71550 of the day, the row "60,20:00:00" gives 72000 - 71550 = 450; a
    // moment already past turns negative and is skipped.
    const int left = ToInt(clock[0]) * 3600 + ToInt(clock[1]) * 60 + ToInt(clock[2]) - secondOfDay;
    if (left >= 0 && (!next || left < *next)) next = left;
  }
  return next;
}

Routine NewYearNotices::JudgePMDShow() {
  constexpr int First = 5, Minute = 60;
  if (!RunningEvent(ActivityTimeType::春节活动)) co_return;
  const std::optional<int> left = SecondsLeft(SecondOfDay());
  if (!left) {
    Debuger::Log("红包时间有问题");
    co_return;
  }
  // With 450 seconds left this is min(5, 7) = 5 after a wait of 150; with 130 left it is 2 after a
  // wait of 10.
  int minutes = std::min(First, *left / Minute);
  co_await Seconds(static_cast<float>(*left - minutes * Minute));
  for (; minutes >= 0; --minutes) {
    ShowPMDUI(minutes);
    co_await Seconds(Minute);
  }
}

void NewYearNotices::ShowPMDUI(int minutes) {
  const std::string text = minutes ? Format("新年活动乐七天，大红包还有{}分钟来临，请各位做好准备哦。", minutes)
                                   : "新年活动乐七天。大红包已经出现啦，快来抢吧";
  Debuger::Log("{}", text);
  SystemAnnouncementShow::Add({.APlayTime = 1, .AContent = text});
  SystemAnnouncementShow::Show();
}
