/*
 * Turns the condition rows of an event into goals with aim, progress, rewards and claimed state,
 * and sends the claims. KindOf settles for an event and condition type where claims are recorded,
 * what data progress is counted from and which operation claims; All, Claim and Follow go by that.
 * Record 0 stands for roleActivity, any other number for an entry of CommonActivityDataList. The
 * carnival and the run also have stages, built from Config rows, whose ids are positions and not
 * row IDs.
 */
#include "events/EventTasks.h"

#include "core/LiveForEver.h"
#include "data/EventTimes.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "data/Role.h"
#include "net/ServerAPI.h"
#include "ui/UITool.h"

namespace {

constexpr int General = 1, FirstDays = 2, FirstRecharge = 4, OfOwnRecord = 16;  // claims
constexpr int Exchange = 1, CardPairs = 84;

int ConditionKind(const std::string& condition) { return ToInt(Split(condition, Commas)[0]); }

// "1,7,2,1;1,8,1,1": item 7 twice, and item 8; behind them the days that a piece of clothing lasts. After a "#" stands
// what a woman hands in.
std::vector<RewardShowData> CostsOf(const std::string& condition) {
  const auto both = Split(condition, "#");
  std::vector<RewardShowData> costs;
  for (const std::string_view part : Split(both[Role::Sex() == 1 || both.size() < 2 ? 0 : 1], Semicolons)) {
    const auto fields = Split(part, Commas);
    // Parts of another kind or with fewer than three fields are left out; a missing fourth field
    // gives 0 days.
    if (fields.size() >= 3 && ToInt(fields[0]) == Exchange)
      costs.push_back({ToInt(fields[1]), ToInt(fields[2]), fields.size() > 3 ? ToInt(fields[3]) : 0});
  }
  return costs;
}

// Of the days of the run: {"602":"{\"a10,1_2\":3}"} counts condition "10,1" on the second day.
int GetConditionCurNew(const CommonActivityData* record, const ActivityCondition& row) {
  if (!record) return 0;
  // The inner counters are JSON kept as text inside JSON, hence two parses. Text that can't be
  // parsed becomes an empty value, and the count 0.
  const Json counters = Json::Parse(record->canDraw).value_or(Json());
  const Json days = Json::Parse(counters[std::to_string(row.Type)].String()).value_or(Json());
  // Drops the last field: Param "10,1,3" with SubType 2 gives the key "a10,1_2".
  const std::string key = row.Param.substr(0, row.Param.rfind(','));
  return days[Format("a{}_{}", key, row.SubType)].Int();
}

// "2,50,0#2,50,0&10004,1,30#10004,1,30": the rewards of each stage, a man's and a woman's.
std::vector<Goal> Stages(const std::vector<int>& aims, int rewardRow, int now) {
  const Config* const rewards = GameCache::Config.Find(rewardRow);
  const auto texts = Split(rewards ? std::string_view(rewards->context) : std::string_view(), "&");
  std::vector<Goal> stages;
  for (size_t i = 0; i < aims.size(); ++i) {
    Goal& stage = stages.emplace_back();
    stage.id = static_cast<int>(i);
    stage.now = now;
    stage.aim = aims[i];
    // A stage without a text stays in the list without rewards, so that the ids of those behind it
    // don't shift.
    if (i >= texts.size()) continue;
    SexRewards both = ReadRewards({"context", texts[i]}, {.lenient = true});
    stage.rewards = std::move(Role::Sex() == 1 ? both.man : both.woman);
  }
  return stages;
}

}  // namespace

// By the panel that shows the tasks, whatever event lists them. The run and the cards have the record of their event.
EventTasks::Kind EventTasks::KindOf(int event, int type) {
  // Placeholder in the table for the event's own Type, put in at the end: activityrun in an event
  // of type 12 becomes {12, 12, OfOwnRecord}.
  constexpr int Own = -1;
  constexpr Kind Friends{CommonActivityData::Valentine_ID, 7, 13}, MayDay{CommonActivityData::Activity51_ID, 10, 14};
  static constexpr std::pair<std::string_view, Kind> Panels[] = {
      {"activitytimelogin", Friends},
      {"activityplaytogether", Friends},
      {"activitycumulativecollection", MayDay},
      {"activity51huoyuedu", MayDay},
      {"activity51continuousrecharge", MayDay},
      {"activityrun", {Own, Own, OfOwnRecord}},
      {"activityturnover", {Own, Own, OfOwnRecord}},
  };
  const ActivityTime* const time = GameCache::actTimes.Find(event);
  const int kindOfEvent = time ? time->Type : 0;
  // These two go by the event's type and must be asked before the panels, which would otherwise
  // decide for them.
  if (kindOfEvent == static_cast<int>(ActivityTimeType::嘉年华活动)) return {0, 4, FirstDays};
  if (kindOfEvent == static_cast<int>(ActivityTimeType::首充活动)) return {0, 1, FirstRecharge};
  // Only the first row of the condition type names the panel. It is lowered because the names in
  // Panels are in small letters.
  const auto first = std::ranges::find(GameCache::actConditions, type, &ActivityCondition::Type);
  const std::string panel = first == GameCache::actConditions.end() ? std::string() : Lower(first->UI);
  const auto* const found = std::ranges::find(Panels, panel, &std::pair<std::string_view, Kind>::first);
  if (found == std::end(Panels)) return {0, 3, General};
  return found->second.record == Own ? Kind{kindOfEvent, kindOfEvent, found->second.claim} : found->second;
}

const CommonActivityData* EventTasks::Record() const {
  const auto& records = GameCache::GameUserInfo->CommonActivityDataList;
  const auto found = records.find(kind.record);
  // Points into the role's own list, so use it at once and don't keep it. Null when there is no
  // such record.
  return found == records.end() ? nullptr : &found->second;
}

std::string EventTasks::GetHasDraw() const {
  const CommonActivityData* const record = Record();
  const std::string& claimed = kind.record == 0 ? GameCache::GameUserInfo->roleActivity
                               : record         ? record->hasDraw
                                                : std::string();
  // Commas at both ends let the first and last entries be found like the others, and keep 12 from
  // being found in 112: ",112,7," doesn't hold ",12,".
  return "," + claimed + ",";
}

bool EventTasks::CheckHasGetNew(std::string_view entry) const { return Contains(GetHasDraw(), Format(",{},", entry)); }

std::vector<Goal> EventTasks::All() const {
  std::vector<const ActivityCondition*> rows;
  for (const ActivityCondition& row : GameCache::actConditions)
    if (row.Type == type && (subType == 0 || row.SubType == subType) && !row.RewardShow.empty()) rows.push_back(&row);
  // By Num and then ID; the first days and the own records go by ID alone.
  const bool hasOrder = kind.claim != FirstDays && kind.claim != OfOwnRecord;
  if (kind.claim != FirstRecharge)  // which has them as the table has them
    std::ranges::sort(rows, {},
                      [hasOrder](const ActivityCondition* row) { return std::pair(hasOrder ? row->Num : 0, row->ID); });

  std::vector<Goal> goals;
  for (const ActivityCondition* const row : rows) {
    Goal& goal = goals.emplace_back();
    goal.id = row->ID;
    goal.claimed = CheckHasGetNew(std::to_string(row->ID));
    goal.condition = row->Param;
    goal.rewards = row->GetRewardShowDataList();
    goal.aim = UITool::GetConditionTargetNum(row->Param);
    if (kind.claim == General && ConditionKind(row->Param) == Exchange) {
      // Each thing has to be there; one is counted, several are ticked off.
      goal.costs = CostsOf(row->Param);
      const auto enough = [](const RewardShowData& cost) { return UITool::GetItemNumber(cost.ItemId) >= cost.ItemNum; };
      const bool single = goal.costs.size() == 1;
      // One thing, 5 wanted and 3 there: 3 of 5. Two things, one of them in full: 1 of 2.
      goal.aim = single ? goal.costs[0].ItemNum : static_cast<int>(goal.costs.size());
      goal.now = single ? UITool::GetItemNumber(goal.costs[0].ItemId)
                        : static_cast<int>(std::ranges::count_if(goal.costs, enough));
    } else if (kind.claim == OfOwnRecord && ConditionKind(row->Param) != CardPairs) {
      // The day's count from the event's own record. Card pairs are kept out of this and counted
      // like ordinary conditions below.
      goal.now = GetConditionCurNew(Record(), *row);
    } else {
      goal.now = UITool::GetConditionCurNum(row->Param, kind.data, row->ID);
    }
    // Comes last because the text takes the aim, which an exchange has changed above.
    goal.text = Format(row->Dec, goal.aim);
  }
  return goals;
}

void EventTasks::Claim(int id, OnReply then) const {
  if (kind.claim == FirstRecharge) return ServerAPI::ActivityOP(kind.claim, 0, id, std::move(then));  // the only one
  if (kind.claim != General) return ServerAPI::ActivityOP(kind.claim, event, id, std::move(then));
  // Only the general claim enters the id in roleActivity here. The reply is tied to LiveForEver
  // and not to a window, so that the entry is made even if the window has closed meanwhile.
  ServerAPI::ActivityOP(General, event, id, {*LiveForEver::Instance, [id, then = std::move(then)](const Reply& reply) {
                                               std::string& claimed = GameCache::GameUserInfo->roleActivity;
                                               // Keeps an id from being entered twice. On an empty
                                               // list the entry is ",5", which GetHasDraw's commas
                                               // allow for.
                                               if (reply && !RoleInfo::Holds(claimed, id)) {
                                                 claimed += Format(",{}", id);
                                                 GameDelegateMgr::CallActivityChange();
                                               }
                                               // Runs after a failure too, and after the entry, so
                                               // the caller already sees the new state.
                                               then(reply);
                                             }});
}

void EventTasks::Follow(const Tracked& owner, std::function<void()> changed) const {
  // Copied so that the handler doesn't hold this object, which may be a temporary.
  const int record = kind.record;
  GameDelegateMgr::RegActivityTimeChange(owner, changed);
  if (record != 0)
    GameDelegateMgr::RegCommonActivityChange(owner, [=](int id) {
      // Changes of other records are told here as well and are passed over.
      if (id == record) changed();
    });
  else
    GameDelegateMgr::RegActivityChange(owner, changed);  // also after each change of belongings
}

std::vector<Goal> CarnivalStages(int tasksDone) {
  constexpr int Aims = 28, Rewards = 29;
  const Config* const row = GameCache::Config.Find(Aims);
  std::vector<int> aims;
  // The aim is the second field: "1,10;2,20" gives 10 and 20. Entries with a single field are
  // skipped and get no id.
  for (const std::string_view stage : Split(row ? std::string_view(row->context) : std::string_view(), ";"))
    if (const auto fields = Split(stage, ","); fields.size() > 1) aims.push_back(ToInt(fields[1]));
  std::vector<Goal> stages = Stages(aims, Rewards, tasksDone);
  const std::string claimed = GameCache::GameUserInfo->carnival["finalRewardKey"].String();
  for (Goal& stage : stages) {
    stage.claimed = RoleInfo::Holds(claimed, stage.id);
    stage.text = Format("完成{}个任务", stage.aim);
  }
  return stages;
}

Carnival Carnival::Of(int created) {
  Carnival carnival;
  const auto event =
      std::ranges::find(GameCache::actTimes, static_cast<int>(ActivityTimeType::嘉年华活动), &ActivityTime::Type);
  if (event == GameCache::actTimes.end()) return carnival;
  carnival.event = event->ID;
  carnival.days = ListedConditions(*event);
  const auto days = static_cast<int>(carnival.days.size());
  const DateTime made = TimeAction::UnixTimeStampToDateTime(created);
  // Both times are cut to whole days, so midnight counts and not 24 hours: made at 23:00, it is
  // day 1 two hours later.
  const auto first = std::chrono::floor<std::chrono::days>(made);
  const auto since = (std::chrono::floor<std::chrono::days>(TimeAction::GetCurSysTime()) - first).count();
  // Counts from 0 and stays on the last day: of 7 days, the tenth still gives 6. The inner max
  // keeps the range valid when no days are listed.
  carnival.today = std::clamp(static_cast<int>(since), 0, std::max(0, days - 1));
  carnival.end = first + std::chrono::days(days);
  return carnival;
}

int Carnival::TasksDone() const {
  int done = 0;
  // Days still to come are left out. Claimed goals count as done like those that are ready.
  for (size_t day = 0; day < days.size() && day <= static_cast<size_t>(today); ++day)
    for (const Goal& goal : EventTasks(event, days[day]).All()) done += goal.Is() != ClaimState::Going;
  return done;
}

bool Carnival::IsDoneForNow() const {
  size_t tasks = 0;
  for (size_t day = 0; day < days.size() && day <= static_cast<size_t>(today); ++day)
    tasks += EventTasks(event, days[day]).All().size();
  const int done = TasksDone();
  // Needs every task up to today done and at least one stage claimed. The count given to
  // CarnivalStages only sets the progress, not what is claimed.
  return static_cast<size_t>(done) == tasks && std::ranges::any_of(CarnivalStages(done), &Goal::claimed);
}

int RunDistance(int event, int conditionType) {
  const CommonActivityData* const record = EventTasks(event, conditionType).Record();
  // otherparm is JSON by condition type: {"602":42} gives 42 for 602. No record or unreadable text
  // gives 0.
  return record ? Json::Parse(record->otherparm).value_or(Json())[std::to_string(conditionType)].Int() : 0;
}

std::vector<Goal> RunStages(int event, int conditionType) {
  constexpr int Aims = 49, Rewards = 50;
  const Config* const row = GameCache::Config.Find(Aims);
  std::vector<int> aims;
  for (const std::string_view aim : Split(row ? std::string_view(row->context) : std::string_view(), ";"))
    if (!aim.empty()) aims.push_back(ToInt(aim));
  // Must be sorted before Stages, which gives ids and rewards by position.
  std::ranges::sort(aims);
  std::vector<Goal> stages = Stages(aims, Rewards, RunDistance(event, conditionType));
  // Comes after the ids are given, so gaps remain: of three stages with the middle one bare, 0 and
  // 2 are left.
  std::erase_if(stages, [](const Goal& stage) { return stage.rewards.empty(); });  // only a distance on the way
  for (Goal& stage : stages) {
    // Claims of the run are entered with their condition type, such as "602_2", not as a plain id.
    stage.claimed = EventTasks(event, conditionType).CheckHasGetNew(Format("{}_{}", conditionType, stage.id));
    stage.text = Format("{}公里", stage.aim);
  }
  return stages;
}
