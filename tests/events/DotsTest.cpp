// Every rule of the red dots, with something to collect, and collected.
#include "core/TimeAction.h"
#include "core/UnreadChat.h"
#include "data/ActivityRows.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Guild.h"
#include "data/MapRows.h"
#include "data/RewardRows.h"
#include "data/Role.h"
#include "engine/ui/widgets.h"
#include "events/Goals.h"
#include "events/badges/UITag.h"
#include "tests/Fixture.h"

namespace {

using G = GameDelegateMgr;
using T = TagEnum;

Role& Me() { return *GameCache::GameUserInfo; }
CommonActivityData& Record(int event) { return Me().CommonActivityDataList[event]; }

// Joins ids the way the role's lists of claimed goals hold them: goals 1, 2 and 3 give "1,2,3", no
// goals give an empty text.
std::string Ids(const std::vector<Goal>& goals) {
  std::string ids;
  for (const Goal& goal : goals) ids += Format("{}{}", ids.empty() ? "" : ",", goal.id);
  return ids;
}
// Date text counted from today. The time is floored to its day and the days are added there, so
// month ends carry over: Day(1) on the last of February is the first of March.
std::string Day(int fromToday) {
  const auto day = std::chrono::floor<std::chrono::days>(TimeAction::GetCurSysTime()) + std::chrono::days(fromToday);
  const std::chrono::year_month_day date(day);
  return Format("{}-{:D2}-{:D2}", static_cast<int>(date.year()), static_cast<unsigned>(date.month()),
                static_cast<unsigned>(date.day()));
}
// A running event whose goals are of this kind, and one such goal.
void Run(int type, int kind, const char* param) {
  // The event began yesterday and ends in two days, so it runs whatever the hour. Ids follow from
  // the arguments: Run(11, 901, ...) makes event 9011, which the first case names to its dot, and
  // condition 10401, which its collect step marks as claimed.
  GameCache::actTimes.Add({.ID = 9000 + type,
                           .Type = type,
                           .Num = 1,
                           .StartTime = Day(-1) + " 00:00:00",
                           .EndTime = Day(2) + " 00:00:00",
                           .Subactivity = Format("1;{}", kind)});
  if (*param) GameCache::actConditions.Add({.ID = 9500 + kind, .Type = kind, .Param = param, .RewardShow = "1,500,0"});
}
void SpendYesterday() {
  // Nothing for today and 50 for yesterday, with nothing drawn yet, so what waits comes from
  // yesterday alone.
  Record(5).canDraw = Format("{} 08:00:00,0;{} 12:00:00,50", Day(0), Day(-1));
  Record(5).hasDraw = "0";
}
const WeekendBattle& Battle() {
  // Besides returning the first battle, sets the player's anumber to match it; one fill step calls
  // it for that effect alone.
  const WeekendBattle& row = *GameCache::weekendBattleList.begin();
  Me().anumber = row.active_number;
  return row;
}

// How one rule of a dot is tried. The test runs fill, tell, collect, tell, and expects light after
// the first tell and none after the second.
struct Case {
  TagEnum tag;
  void (*fill)();
  void (*collect)();
  // Calls the delegate for the changed data, since fill and collect write fields directly.
  void (*tell)();
  int first = -1;
};
// One entry per tag: the test takes the first match, so a second entry for the same tag would not
// run.
const Case Cases[] = {
    {T::活动通用,
     [] {
       Run(11, 901, "6,1");
       Me().ainfo.Set("login", "1,0,1");
     },
     [] { Me().roleActivity = "10401"; }, [] { G::CallActivityChange(); }, 9011},
    {T::每日任务, [] { Me().roleDayTask.Set("live", "999,0"); },
     [] {
       // Marks each chest and each day task as claimed, since one left ready would keep the dot
       // lit.
       Me().roleDayTask.Set("liveReward", Ids(RewardGoals(10)));
       Me().roleDayTask.Set("task", Ids(DayTasks()));
     },
     [] { G::CallDayTaskChange(Json()); }},
    {T::七天登录, [] { Me().roleConfig.Set("sign7", "2;0;1"); }, [] { Me().roleConfig.Set("sign7", "2;0;1,2"); },
     [] { G::CallConfigChange(); }},
    {T::签到, [] { Me().roleConfig.Set("sign", "2," + Day(-1)); }, [] { Me().roleConfig.Set("sign", "3," + Day(0)); },
     [] { G::CallConfigChange(); }},
    {T::成就, [] { Me().roleConfig.Set("login", "3,0,1"); },
     [] { Me().roleAchive.Set("aCompleteInfo", "1101,1;1201,1;1202,1"); }, [] { G::CallAchieveChange(); }, 1},
    {T::邮件, [] { GameCache::newMailNum = 1; }, [] { GameCache::newMailNum = 0; }, [] { G::CallMailChange(Json()); }},
    {T::好友, [] { GameCache::isUnReadFriendMsg = true; }, [] { GameCache::isUnReadFriendMsg = false; },
     [] { G::CallFriendMsgChange(); }},
    {T::战队审批, [] { GameCache::MyGuild->ID = GameCache::MyGuild->Applytip = 1; },
     [] { GameCache::MyGuild->Applytip = 0; }, [] { G::CallGuildInfoChange(); }},
    {T::冲级赛, [] { Run(3, 2, ""); }, [] { Me().roleConfig.Set("bluntG", Ids(RewardGoals(2))); },
     [] { G::CallConfigChange(); }},
    {T::冲阶赛, [] { Run(3, 2, ""); }, [] { Me().roleConfig.Set("bluntS", Ids(RewardGoals(4))); },
     [] { G::CallConfigChange(); }},
    {T::嘉年华活动,
     [] {
       Run(16, 902, "6,1");
       Me().carnival.Set("login", "1,0,1");
     },
     [] { Me().roleActivity = "10402"; }, [] { G::CallActivityChange(); }},
    {T::首充活动,
     [] {
       Run(17, 903, "47,6");
       Me().roleConfig.Set("maxPay", "6");
     },
     [] { Me().roleActivity = "10403"; }, [] { G::CallActivityChange(); }},
    {T::徽章,
     [] {
       Run(2, 1, "");
       Me().roleSocial->SetMonthCard("0,1,0");
     },
     [] { Me().treward = "1001f"; }, [] { G::CallTrinketChange(); }},
    {T::阵营赛,
     [] {
       Battle();
       Me().astate = 1;
     },
     [] { Record(2).canDraw = "1,0,0"; }, [] { G::CallCommonActivityChange(2); }},
    {T::阵营赛胜点奖励,
     [] {
       // Points stand exactly at the first reward's max. Claims of a battle are told apart by a
       // letter after its id: v with that max, r for the rank, f for the final reward.
       Record(2).canDraw = Format("{},{},0", Battle().camp_type, Battle().GetWinPointReward(1)[0].max);
       Me().astate = 2;
     },
     [] { Record(2).hasDraw = Format("{}v{}", Battle().id, Battle().GetWinPointReward(1)[0].max); },
     [] { G::CallCommonActivityChange(2); }},
    {T::阵营赛排行奖励,
     [] {
       Record(2).canDraw = Format("{},0,1", Battle().camp_type);
       Me().astate = 3;
     },
     [] { Record(2).hasDraw = Format("{}r", Battle().id); }, [] { G::CallCommonActivityChange(2); }},
    {T::阵营赛结算奖励,
     [] {
       Record(2).canDraw = Format("{},{},0", Battle().camp_type, Battle().min_num);
       Me().astate = 3;
     },
     [] { Record(2).hasDraw = Format("{}f", Battle().id); }, [] { G::CallCommonActivityChange(2); }},
    {T::等级地图, [] { Me().LeevelMapDataList[1].canDraw = R"({"modelNum":"-1,1"})"; },
     [] { Me().LeevelMapDataList[1].hasDraw = "10"; }, [] { G::CallLevelTaskChange(); }},
    {T::等级地图_等级, [] { Me().LeevelMapDataList[1].canDraw = R"({"modelNum":"-1,1"})"; },
     [] { Me().LeevelMapDataList[1].hasDraw = "10"; }, [] { G::CallLevelTaskChange(); }, 1},
    {T::年夜饭活动,
     [] {
       GameCache::actConditions.Add({.ID = 9700, .Type = 209, .Param = "57,1,0,9001,2,1"});
       CommonActivityData::_newyearschedule = "1,2";
       Record(3).canDraw = "1,1";
     },
     [] { Record(3).hasDraw = "9700"; }, [] { G::CallNewYearActChange(3); }},
    {T::首充团购,
     [] {
       GameCache::actConditions.Add({.ID = 9701, .Type = 210, .Param = "58,50,1"});
       CommonActivityData::_newyearrn = 50;
       Record(4).canDraw = "1";
     },
     [] { Record(4).hasDraw = "9701"; }, [] { G::CallCommonActivityChange(4); }},
    {T::消费返利,
     [] {
       GameCache::actConditions.Add({.ID = 9702, .Type = 211, .Param = "59,10,500"});
       SpendYesterday();
     },
     [] { Record(5).hasDraw = "1"; }, [] { G::CallCommonActivityChange(5); }},
    {T::冲级冲阶赛, [] { Run(3, 2, ""); },
     [] {
       // This dot covers both races, so both lists are claimed before it is expected to go dark.
       Me().roleConfig.Set("bluntG", Ids(RewardGoals(2)));
       Me().roleConfig.Set("bluntS", Ids(RewardGoals(4)));
     },
     [] { G::CallConfigChange(); }},
    {T::新年活动,
     [] {
       Run(21, 211, "59,10,500");
       SpendYesterday();
     },
     [] { Record(5).hasDraw = "1"; }, [] { G::CallCommonActivityChange(5); }},
    {T::私聊, [] { UnreadChat::waits = true; }, [] { UnreadChat::waits = false; }, [] { G::CallChatChange(Json()); }},
    {T::通行证, [] {}, [] { Me().roleConfig.Set("step", Ids(RewardGoals(8))); }, [] { G::CallConfigChange(); }},
};

class EveryDot : public ClientTest, public testing::WithParamInterface<int32_t> {};

TEST_P(EveryDot, IsLitWhileSomethingWaits) {
  const auto tag = static_cast<TagEnum>(GetParam());
  const auto found = std::ranges::find(Cases, tag, &Case::tag);
  ASSERT_NE(found, std::end(Cases)) << "a new rule needs its case";
  // The interface comes first, since the dot hangs below UIParent; the tables have to be there
  // before fill, which looks up rows and goals.
  MakeInterface();
  LoadTables();
  // A new player for each tag, so nothing collected in one case shows in another.
  GameCache::GameUserInfo = ::Own<Role>::Make();
  Me().roleInfo = ::Own<RoleInfo>::Make();
  Me().roleSocial = ::Own<RoleSocial>::Make();
  Me().roleId = 7;
  Me().roleInfo->sex = 1;
  // The last case fills in nothing, so this role must already have a reward waiting in
  // RewardGoals(8).
  Me().roleInfo->level = 10;
  Me().roleInfo->step = 9;
  Me().roleInfo->func = "8";
  Me().createtime = static_cast<int>(TimeAction::GetTimestamp(TimeAction::GetCurSysTime()) / 1000);
  const Ref<SceneObject> node = SceneObject::Make("Dot", GameCache::UIParent);
  node->Add<Image>();
  const Ref<UITag> dot = node->Add<UITag>();
  dot->Watch(tag, found->first);
  RunFrames();
  found->fill();
  found->tell();
  EXPECT_TRUE(dot->IsLit());
  found->collect();
  found->tell();
  EXPECT_FALSE(dot->IsLit());
  // Drops the lines logged on the way, which the window tests report as failures instead.
  TakeLog();
}

// Read from the enum itself, so a new member gets its test at once, which fails until Cases has an
// entry.
std::vector<int32_t> Tags() {
  std::vector<int32_t> tags;
  for (const auto& [name, number] : MembersOfEnum<TagEnum>())
    if (static_cast<TagEnum>(number) != T::NONE) tags.push_back(number);
  return tags;
}
// The list is built before any SetUp runs, so Tags must not depend on game data.
INSTANTIATE_TEST_SUITE_P(All, EveryDot, testing::ValuesIn(Tags()));

}  // namespace
