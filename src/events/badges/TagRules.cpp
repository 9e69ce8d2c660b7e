// What lights the red dots.
#include "events/badges/UITag.h"

#include "core/Debuger.h"
#include "core/TimeAction.h"
#include "core/UnreadChat.h"
#include "data/ActivityRows.h"
#include "data/BadgeState.h"
#include "data/CampState.h"
#include "data/EventTimes.h"
#include "data/FunctionOpenData.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Guild.h"
#include "data/ListedText.h"
#include "data/MapRows.h"
#include "data/PrefsService.h"
#include "data/RewardRows.h"
#include "data/Role.h"
#include "events/EventTasks.h"
#include "events/daily/MonthSign.h"
#include "events/newyear/NewYear.h"
#include "net/ServerAPI.h"
#include "ui/UITool.h"

namespace {

const Role& Me() { return *GameCache::GameUserInfo; }

}  // namespace

// Of every day

bool UITag::DayTask(int, int) {
  constexpr int DayBoxes = 10, WeekBoxes = 11;
  // One dot for three sources: the tasks of the day, the day boxes and the week boxes.
  return AnyReady(OpenDayTasks()) || AnyReady(RewardGoals(DayBoxes)) || AnyReady(RewardGoals(WeekBoxes));
}

bool UITag::SignWeek(int, int) {
  constexpr int Days = 6;
  return AnyReady(RewardGoals(Days));
}

// "days,date of the last one".
bool UITag::ActSign(int, int) {
  const std::string text = Me().roleConfig["sign"].String();
  const auto parts = Split(text, ",");
  // Without a date nothing was signed yet, so the dot is lit.
  if (parts.size() < 2) return true;
  const auto last = TimeAction::Parse(parts[1]);
  const auto today = std::chrono::floor<std::chrono::days>(TimeAction::GetCurSysTime());
  // After the seventh day it stays dark. Before that calendar days are compared, not 24 hours:
  // signed at 23:50, it lights again at midnight. A date that can't be read counts as not today.
  return ToInt(parts[0]) != 7 && (!last || std::chrono::floor<std::chrono::days>(*last) != today);
}

bool UITag::AchieveChangeCallBack(int type, int subType) {
  // A type of -1 means achievements and levels, -2 levels without achievements, and 0 or more just
  // the achievements of that type.
  constexpr int LevelsOnly = -2;
  if (type != LevelsOnly)
    for (const AchieveBase& row : GameCache::AchieveBaseDatas)
      if ((type == -1 || row.Type == type) && (subType == -1 || row.SubType == subType) &&
          !UITool::GetAchieveIsHasGet(row) &&
          UITool::GetAchieveConditionCurNum(row) >= UITool::GetAchieveConditionTargetNum(row))
        return true;
  // The dot of a single type must not light for a level reward, which belongs to the overview.
  if (type >= 0) return false;
  const Json& state = Me().roleAchive;
  // Taken as at least 1, as the level panel does, so that the reward asked about is the one of a
  // real level.
  const int level = std::max(1, NumberAt(state["achieveLv"].String(), 0));
  return !RoleInfo::Holds(state["achieveLvReward"].String(), level);
}

bool UITag::MailChangeCallBack(int, int) { return GameCache::newMailNum > 0; }
bool UITag::FriendMsgChangeCallBack(int, int) { return GameCache::isUnReadFriendMsg; }
bool UITag::PrivateTalk(int, int) { return UnreadChat::waits; }
bool UITag::GuildInfoChangeCallBack(int, int) { return GameCache::MyGuild->ID > 0 && GameCache::MyGuild->Applytip > 0; }

bool UITag::TrinketChangeCallBack(int, int) { return BadgeState::Now().Next().has_value(); }

bool UITag::LevelTaskChangeCallBack(int level, int) {
  return std::ranges::any_of(GameCache::LevelMapDataList, [level](const auto& group) {
    // Groups above the player's level don't count: at level 12, with groups 10 and 20, just group
    // 10 can light the dot. A level of 0 or less asks about each group within reach.
    return group.key <= Me().roleInfo->level && (level <= 0 || group.key == level) && AnyReady(LevelTasks(group.key));
  });
}

// Of events. One that has a button of its own doesn't light the common one.

static bool ForEverybody(int kind) {
  const MonthSign month = MonthSign::Now();
  // Each half is left out when the other one is asked for by name. Any other kind, such as -1,
  // asks for both.
  return (kind != UITag::MonthlySignIn && AnyReady(LevelGifts())) ||
         (kind != UITag::LevelGift && (AnyReady(month.days) || AnyReady(month.series)));
}

bool UITag::ActivityChangeCallBack(int event, int kindOfCondition) {
  if (event == 0) return ForEverybody(kindOfCondition);
  // -1 is the common button, which also covers the gifts for everybody; if none is ready the
  // events below decide.
  if (event == -1 && ForEverybody(-1)) return true;
  for (const ActivityTime& row : GameCache::actTimes) {
    // For the common button events with a button of their own are skipped; otherwise everything
    // but the one event asked for.
    if (event == -1 ? row.Independent == 1 : row.ID != event) continue;
    if (!Runs(row) || !row.Subactivity.starts_with("1;")) continue;
    for (const int kind : ListedConditions(row))
      if ((kindOfCondition == -1 || kind == kindOfCondition) && AnyReady(EventTasks(row.ID, kind).All())) return true;
    constexpr int Run = 602;
    // This kind has stages besides its tasks, so it is looked at a second time, under the same
    // filter on the kind.
    const std::vector<int> kinds = ListedConditions(row);
    if ((kindOfCondition == -1 || kindOfCondition == Run) && std::ranges::count(kinds, Run) &&
        AnyReady(RunStages(row.ID, Run)))
      return true;
  }
  return false;
}

// While a race runs there are rewards for what is reached; afterwards, for some days, one for the final place.
int UITag::FinalRank(int race) {
  // The ranks are kept between calls, since the rules ask again and again. race must be 1 or 2, as
  // it is the index plus one. Until an answer is there the result is 0.
  static struct {
    int role = 0, edition = 0;
    std::optional<int> ranks[2];
    bool asking = false;
  } known;
  const auto event =
      std::ranges::find(GameCache::actTimes, static_cast<int>(ActivityTimeType::开服冲级冲阶赛), &ActivityTime::Type);
  const int edition = event == GameCache::actTimes.end() ? 0 : event->Num;
  // Another role or another edition of the race makes the known ranks worthless, so everything
  // starts anew.
  if (known.role != Role::OwnId() || known.edition != edition) known = {Role::OwnId(), edition};
  const std::optional<int>& rank = known.ranks[race - 1];
  // Both races share one flag, so one request runs at a time. If race 2 is asked for while race 1
  // waits, it gets 0 and its request goes out with a later call.
  if (!rank && !known.asking) {
    constexpr int Ask = 16;
    known.asking = true;
    ServerAPI::GetFinalRank(Ask, race, {SocketLogic::Make(), [race](const Reply& reply) {
                                          // Cleared before the reply is checked: after a failure
                                          // the rank stays empty and the next call may ask again.
                                          known.asking = false;
                                          if (!reply) return;
                                          known.ranks[race - 1] = reply["rank"].Int();
                                          Debuger::LogError(
                                              "FinalRank:{}hasGetID_GradeRank:{}", reply["rank"].Int(),
                                              Me().roleConfig[race == 1 ? "bluntFG" : "bluntFS"].String());
                                          // The caller has long got its 0, so the change is
                                          // announced for those who have to look again now that
                                          // the rank is known.
                                          GameDelegateMgr::CallConfigChange();
                                        }});
  }
  return rank.value_or(0);
}

static bool Race(int race, int stages, int places) {
  if (!UITool::IsInChongjiChongjiesai()) return false;
  // While the event runs the stages count. Once it is over but the period checked above still
  // lasts, the final rank decides. The rank is thus requested in that second part alone.
  return RunningEvent(ActivityTimeType::开服冲级冲阶赛) ? AnyReady(RewardGoals(stages))
                                                        : AnyReady(RewardGoals(places, UITag::FinalRank(race)));
}
// Race 1 has its stages under reward kind 2 and its places under 3; race 2 below uses 4 and 5.
bool UITag::GradeChangeCallBack(int, int) { return Race(1, 2, 3); }
bool UITag::StepChangeCallBack(int, int) {
  return PrefsService::GetGuiderFuncOpen(FunctionType::战阶) &&
         FunctionOpenData::IsEnoughToOpenFun(FunctionType::战阶) && Race(2, 4, 5);
}

bool UITag::Races(int, int) { return GradeChangeCallBack(0, 0) || StepChangeCallBack(0, 0); }

bool UITag::StepGifts(int, int) {
  constexpr int Family = 8;
  return AnyReady(RewardGoals(Family));
}

bool UITag::JNHHDChangeCallBack(int day, int) {
  const Carnival carnival = Carnival::Now();
  // Days still to come are left out: with today at 2 the days 0, 1 and 2 are looked at. The second
  // bound matters when today runs past the last listed day.
  for (int i = 0; i <= carnival.today && i < static_cast<int>(carnival.days.size()); ++i)
    if ((day == -1 || day == i) && AnyReady(EventTasks(carnival.event, carnival.days[static_cast<size_t>(i)]).All()))
      return true;
  // The stages count tasks of the whole event, so they light the common dot but not that of a
  // single day.
  return day == -1 && AnyReady(CarnivalStages(carnival.TasksDone()));
}

bool UITag::ChargeFirstCallBack(int, int) {
  for (const ActivityTime& row : GameCache::actTimes)
    if (row.Type == static_cast<int>(ActivityTimeType::首充活动))
      for (const int kind : ListedConditions(row))
        if (AnyReady(EventTasks(row.ID, kind).All())) return true;
  return false;
}

// The camp battle

namespace {

bool IsIn(CampState::Phase phase) {
  // Relies on the phases being numbered in order of time: the given one must be reached, and
  // Rewards must not be over.
  return Me().anumber > 0 && Me().astate >= phase && Me().astate <= CampState::Rewards;
}
bool HasPoints(const CampState& state) {
  return state.own &&
         std::ranges::any_of(state.own->GetWinPointReward(Role::Sex()), [&](const IntervalRewardData& band) {
           // The upper bound of a band is the points it needs, and it also names the claim: a band
           // up to 300 is ready from 300 points and collected as "v300".
           return state.points >= band.max && !state.Claimed(Format("v{}", band.max));
         });
}
bool HasRank(const CampState& state) {
  return state.own && !state.Claimed("r") &&
         std::ranges::any_of(state.own->GetRankReward(Role::Sex()), [&](const IntervalRewardData& band) {
           // Both bounds belong to the band: 4 to 10 includes ranks 4 and 10. All bands share the
           // claim "r", so a collected rank reward turns off the whole check.
           return band.min <= state.rank && state.rank <= band.max;
         });
}
bool HasFinal(const CampState& state) { return state.own && state.points >= state.own->min_num && !state.Claimed("f"); }

}  // namespace

bool UITag::CampMatchChangeCallBack(int, int) {
  if (!IsIn(CampState::Joining)) return false;
  const CampState state = CampState::Now();
  // While joining is open the dot asks the player to choose a camp and goes out once he has one.
  if (state.phase == CampState::Joining) return state.camp < 1;
  // Lit throughout the fighting, whatever was collected; afterwards a reward has to be waiting.
  return state.phase == CampState::Fighting || HasRank(state) || HasPoints(state) || HasFinal(state);
}
bool UITag::CampMatchWinPoingRewardChangeCallBack(int, int) {
  // Rewards for points can be collected during the fighting and after it, those for rank and the
  // final one below not before the reward phase.
  return IsIn(CampState::Fighting) && HasPoints(CampState::Now());
}
bool UITag::CampMatchRankRewardChangeCallBack(int, int) {
  return IsIn(CampState::Rewards) && HasRank(CampState::Now());
}
bool UITag::CampMatchFinalRewardChangeCallBack(int, int) {
  return IsIn(CampState::Rewards) && HasFinal(CampState::Now());
}

// New Year

static bool Asks(ActivityType kind) {
  return std::ranges::count(GameCache::actConditions, static_cast<int>(kind), &ActivityCondition::Type) > 0;
}

void UITag::AskNewYearDinner() {
  // Without such a condition among the events the server isn't asked.
  if (!Asks(ActivityType::新年活动年夜饭)) return;
  ServerAPI::NYFOP(1, 0, 0, nullptr, [](const Reply& reply) {
    if (!reply) return;
    // Stored before the change is announced, so that whoever looks again finds the new schedule.
    CommonActivityData::_newyearschedule = reply["schedule"].String();
    GameDelegateMgr::CallNewYearActChange(CommonActivityData::NyearNYF_ID);
  });
}

void UITag::AskNewYearGroup() {
  // 0 stands for not known yet. Any other number is kept and not asked for again, whereas the
  // dinner is asked for each time.
  if (CommonActivityData::_newyearrn != 0 || !Asks(ActivityType::新年活动充值团购)) return;
  ServerAPI::DTGOP(2, 0, [](const Reply& reply) {
    if (!reply) return;
    CommonActivityData::_newyearrn = reply["rn"].Int();
    GameDelegateMgr::CallNewYearActChange(CommonActivityData::NyearTG_ID);
  });
}

// A share waits, or the player still has something for a dish. Into the last one nothing goes any more.
bool UITag::NYearNYFChangeCallBack(int, int) {
  constexpr int LastDish = 7;
  const std::string& schedule = CommonActivityData::_newyearschedule;
  const Dinner dinner = Dinner::Of(schedule);
  const auto has = [&dinner](const Dinner::Dish& dish) {
    // A dish counts from its own step on: while the third is cooking, ingredients for steps 1 to 3
    // light the dot, one for step 4 doesn't.
    return dish.step <= dinner.cooking && UITool::GetItemNumber(dish.ingredient) > 0;
  };
  // An empty schedule keeps the dot dark. A waiting share lights it even at the last dish, where
  // ingredients no longer matter.
  return !schedule.empty() && (dinner.Gift() || (dinner.cooking < LastDish && std::ranges::any_of(dinner.dishes, has)));
}

bool UITag::NYearDTGChangeCallBack(int, int button) {
  return AnyReady(GroupGoals(button, CommonActivityData::_newyearrn));
}

bool UITag::NYearYSQChangeCallBack(int, int) {
  const LuckyMoney money = LuckyMoney::Now();
  // Today's money depends on yesterday's amount; with nothing from yesterday there is nothing to
  // collect.
  return !money.claimed && money.yesterday > 0;
}

bool UITag::NewYear(int, int) {
  // The common dot of the festival: one of its three parts is enough, but outside the event none
  // is looked at.
  return RunningEvent(ActivityTimeType::春节活动) &&
         (NYearNYFChangeCallBack(-1, -1) || NYearDTGChangeCallBack(-1, -1) || NYearYSQChangeCallBack(-1, -1));
}
void UITag::AskNewYear() {
  if (!RunningEvent(ActivityTimeType::春节活动)) return;
  // These two fetch what the dinner and group rules read from CommonActivityData. The third rule
  // takes its state from LuckyMoney::Now() and has no request here.
  AskNewYearDinner();
  AskNewYearGroup();
}
