/*
 * Now combines the player's phase and edition, his entry among the common activities and the two
 * table rows of that edition into one value. The remaining methods judge from that value, though
 * MustJoin and Claimed look the entry up again. The row pointers lead into GameCache's table and
 * hold only as long as its rows do.
 */
#include "data/CampState.h"

#include "data/ActivityRows.h"
#include "data/FunctionOpenData.h"
#include "data/GameCache.h"
#include "data/Role.h"
#include "engine/base/text.h"

namespace {

// "6;20,30": the last such moment up to `from`, or the first one after it.
DateTime Moment(DateTime from, const std::string& text, bool forward) {
  // "6;20,30" gives day 6 and "20:30", "6;20" gives "20:00", and "6" alone gives "0:00".
  const std::vector<std::string_view> parts = Split(text, Semicolons);
  std::string time(parts.size() > 1 ? parts[1] : "0");
  std::ranges::replace(time, ',', ':');
  if (time.find(':') == time.npos) time += ":00";
  return TimeAction::GetTargetTimeForDaysOfWeek(from, ToInt(parts[0]), time, forward);
}

const CommonActivityData* Entry() {
  const auto& list = GameCache::GameUserInfo->CommonActivityDataList;
  const auto found = list.find(CommonActivityData::Camp_ID);
  return found == list.end() ? nullptr : &found->second;
}

}  // namespace

CampState CampState::Now() {
  const Role& role = *GameCache::GameUserInfo;
  CampState state;
  state.phase = role.astate;
  if (const CommonActivityData* const entry = Entry()) {
    const std::vector<std::string_view> parts = Split(entry->canDraw, ",");
    // Missing pieces count as 0: "1,350" is camp 1 with 350 points and no rank.
    const auto part = [&](size_t index) { return index < parts.size() ? ToInt(parts[index]) : 0; };
    state.camp = part(0), state.points = part(1), state.rank = part(2);
  }
  for (const WeekendBattle& row : GameCache::weekendBattleList) {
    // Only rows of the player's edition count, and the first one of each camp is kept.
    if (row.active_number != role.anumber) continue;
    if (!state.left && row.camp_type == 1) state.left = &row;
    if (!state.right && row.camp_type == 2) state.right = &row;
  }
  state.own = state.camp == 1 ? state.left : state.camp == 2 ? state.right : nullptr;
  if (state.left) {
    // Once joining has begun, its start lies in the past and is sought backwards; before that, the
    // next one is meant.
    state.joinStart = Moment(TimeAction::GetCurSysTime(), state.left->start_time, state.phase > Before);
    // This and the later moments are reckoned from joinStart rather than from now, so that all
    // four belong to the same edition.
    state.fightStart = Moment(state.joinStart, state.left->combat_time, false);
    state.fightEnd = Moment(state.joinStart, state.left->settlement_time, false);
    state.end = Moment(state.joinStart, state.left->end_time, false);
  }
  return state;
}

bool CampState::HasFunction() const {
  return left && right && FunctionOpenData::IsEnoughToOpenFun(FunctionType::阵营战活动);
}

bool CampState::MustJoin() const {
  // Without an entry the camp is 0 as well, which doesn't show that he has yet to choose, so an
  // entry is required.
  return (phase == Joining || phase == Fighting) && camp < 1 && Entry() && HasFunction();
}

bool CampState::Claimed(const std::string& reward) const {
  const CommonActivityData* const entry = Entry();
  // The list joins the row's id and the reward: row 3 with "v5" is ",3v5,". The commas keep 13v5
  // from matching.
  return own && entry && Contains("," + entry->hasDraw + ",", Format(",{}{},", own->id, reward));
}

std::pair<double, double> CampState::Totals(const Json& reply, double none) {
  double totals[] = {none, none};
  // The pieces below are views into this text, so it has to live as long as the loop.
  const std::string text = reply["vp"].String();
  for (const std::string_view pair : Split(text, ";")) {
    const std::vector<std::string_view> parts = Split(pair, ",");
    const int camp = ToInt(parts[0]);
    // "1,500;2,480" gives 500 and 480. A camp that is named with an unreadable number gets 0, not
    // `none`.
    if (parts.size() > 1 && (camp == 1 || camp == 2)) totals[camp - 1] = ParseFloat(parts[1]).value_or(0);
  }
  return {totals[0], totals[1]};
}

bool CampState::HasWon(std::pair<double, double> totals) const {
  return totals.first == totals.second || (totals.first > totals.second ? camp == 1 : camp == 2);
}

std::string CampState::DateText(DateTime time) {
  // Drops the time of day. Month and day aren't padded: 2026.1.5.
  const std::chrono::year_month_day date(std::chrono::floor<std::chrono::days>(time));
  return Format("{}.{}.{}", static_cast<int>(date.year()), static_cast<unsigned>(date.month()),
                static_cast<unsigned>(date.day()));
}
