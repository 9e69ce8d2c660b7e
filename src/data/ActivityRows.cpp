/*
 * Turns the server's event lists into rows of GameCache's tables, and the packed texts of a row
 * into reward lists for men and women. DoDataChaneg passes the same data to three readers, and
 * Refill replaces a table only when its list is present and usable. Then it announces the change.
 * The rows parse their texts once, in InitData or Init, and the getters only pick the list for a
 * sex.
 */
#include "data/ActivityRows.h"

#include "core/Debuger.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Role.h"
#include "engine/base/json.h"

namespace {

// Each entry of the list under `key` becomes a row; `read` fills it.
template <class Table, class Read>
void Refill(const Json& data, std::string_view key, Table& table, Read read) {
  const Json* const list = data.Find(key);
  if (!list) return;
  Debuger::Log("{} ->> {}", key, list->String());
  // The list may come as JSON or as a text that holds JSON. Text that can't be parsed becomes an
  // empty Json, which is no array.
  const Json entries = list->IsText() ? Json::Parse(list->String()).value_or(Json()) : *list;
  // An empty text gets past this and clears the table, while a broken one keeps the old rows.
  if (!entries.IsArray() && !list->String().empty()) return LogError("{} is no list; the old one stays", key);
  table.Clear();
  for (const Json& entry : entries) {
    try {
      // A fresh row for each entry, so that a fault halfway through drops this entry and leaves
      // nothing behind for the next one.
      typename Table::Row row;
      read(entry, row);
      table.Add(std::move(row));
    } catch (const CellFault& fault) {
      LogError("{} {}: {}", key, entry["id"].Int(), fault.what());
    }
  }
}

}  // namespace

void ActivityCondition::InitData() {
  SexRewards rewards = ReadRewards({"RewardShow", RewardShow}, {.lenient = true});
  RewardShowDataList_M = std::move(rewards.man);
  RewardShowDataList_W = std::move(rewards.woman);
}

const std::vector<RewardShowData>& ActivityCondition::GetRewardShowDataList() const {
  // 1 is a man; any other value gets the women's list.
  return Role::Sex() == 1 ? RewardShowDataList_M : RewardShowDataList_W;
}

// Unpacks the texts into the lists that the getters return. It appends to them, so it must run
// once on a freshly read row. A missing or unreadable number throws a CellFault.
void WeekendBattle::Init() {
  constexpr RewardForm bothSides{.needsBoth = true};
  const Cells numbers = Cell("target_number", target_number).Split("&"),
              steps = Cell("target_reward", target_reward).Split("&");
  // The rewards set the count: the n-th reward needs the n-th number, and surplus numbers are
  // ignored. A step is a band with equal ends, so "5&10" gives 5..5 and 10..10.
  for (size_t i = 0; i < steps.size(); ++i) {
    const int points = numbers[i].Int();
    SexRewards rewards = ReadRewards(steps[i], bothSides);
    winPoint_M.push_back({points, points, std::move(rewards.man)});
    winPoint_W.push_back({points, points, std::move(rewards.woman)});
  }
  const Cells bands = Cell("ranking_interval", ranking_interval).Split("&"),
              awards = Cell("rankings_award", rankings_award).Split("&");
  for (size_t i = 0; i < awards.size(); ++i) {
    // "1;3&4;10" gives the ranks 1..3 for the first award and 4..10 for the second.
    const Cells ends = bands[i].Split(";");
    const int best = ends[0].Int(), worst = ends[1].Int();
    SexRewards rewards = ReadRewards(awards[i], bothSides);
    rankReward_M.push_back({best, worst, std::move(rewards.man)});
    rankReward_W.push_back({best, worst, std::move(rewards.woman)});
  }
  SexRewards win = ReadRewards({"award_win", award_win}, bothSides);
  SexRewards lose = ReadRewards({"award_fail", award_fail}, bothSides);
  awardWin_M = std::move(win.man), awardWin_W = std::move(win.woman);
  award_fail_M = std::move(lose.man), award_fail_W = std::move(lose.woman);
  if (camp_info.empty()) return;
  const Cells info = Cell("camp_info", camp_info).Split(";");
  size_t i = 0;
  // The pieces fill the four texts in this order. With only two pieces, campbtnicon and titleicon
  // stay as they were.
  for (std::string* const text : {&camp_name, &campicon, &campbtnicon, &titleicon})
    if (i < info.size()) *text = info[i++].Text();
}

const std::vector<IntervalRewardData>& WeekendBattle::GetWinPointReward(int vSex) const {
  return vSex == 1 ? winPoint_M : winPoint_W;
}
const std::vector<IntervalRewardData>& WeekendBattle::GetRankReward(int vSex) const {
  return vSex == 1 ? rankReward_M : rankReward_W;
}
const std::vector<RewardShowData>& WeekendBattle::GetAwardWinReward(int vSex) const {
  return vSex == 1 ? awardWin_M : awardWin_W;
}
const std::vector<RewardShowData>& WeekendBattle::GetAwardFailReward(int vSex) const {
  return vSex == 1 ? award_fail_M : award_fail_W;
}

void DataChaneg::DoDataChaneg(const Json& data) {
  InitActTime(data);
  InitBaseConfig(data);
  InitActCondition(data);
  // Comes last, so that listeners find all three tables already renewed. It is called even when
  // the data held none of the lists.
  GameDelegateMgr::CallActivityTimeChange();
}

void DataChaneg::InitActTime(const Json& data) {
  Refill(data, "activityTimeList", GameCache::actTimes, [](const Json& entry, ActivityTime& row) {
    // Filled by position, so this order must follow the fields of ActivityTime.
    row = {entry["id"].Int(),          entry["type"].Int(),          entry["num"].Int(),
           entry["independent"].Int(), entry["name"].String(),       entry["startTime"].String(),
           entry["endTime"].String(),  entry["subactivity"].String()};
  });
  // A push without this list leaves the flag alone. The flag says that such an event is listed,
  // not that its time has come.
  if (data.Has("activityTimeList"))
    GameCache::isOpenDts = std::ranges::any_of(GameCache::actTimes, [](const ActivityTime& row) {
      return row.Type == static_cast<int>(ActivityTimeType::大逃杀);
    });
}

void DataChaneg::InitBaseConfig(const Json& data) {
  Refill(data, "baseConfigList", GameCache::Config, [](const Json& entry, Config& row) {
    row.ID = entry["id"].Int();
    row.context = entry["context"].String();
  });
}

void DataChaneg::InitActCondition(const Json& data) {
  Refill(data, "activityConditionList", GameCache::actConditions, [](const Json& entry, ActivityCondition& row) {
    row.ID = entry["id"].Int();
    row.UI = entry["ui"].String();
    row.Name = entry["name"].String();
    row.Type = entry["type"].Int();
    row.SubType = entry["subtype"].Int();
    row.Num = entry["num"].Int();
    row.Param = entry["param"].String();
    row.Dec = entry["desc"].String();
    row.Reward = entry["reward"].String();
    row.RewardShow = entry["rewardShow"].String();
    // Needs RewardShow, so it follows the assignments. LoopParam and RewardType aren't read here
    // and keep their defaults.
    row.InitData();
  });
}
