/*
 * Works out the state of the New Year's parts from two sources: the rows of conditions, which say
 * what is asked and given, and the player's records, which say what he did. The results are plain
 * values, so a panel has to ask again after a change. Dinner::Of also takes the server's schedule,
 * and Gift goes back to the record for its order. The record's fields are texts whose layout
 * differs from part to part, so each function here reads them in its own way.
 */
#include "events/newyear/NewYear.h"

#include "core/TimeAction.h"
#include "data/ActivityRows.h"
#include "data/CommonActivityData.h"
#include "data/GameCache.h"
#include "data/ListedText.h"
#include "data/Role.h"
#include "ui/UITool.h"

static constexpr int DinnerType = 209, GroupType = 210, LuckyType = 211;

// Gives an empty record if the player has none for this part, so callers need no check. Otherwise
// the reference points into the cache: read it at once and do not keep it.
const CommonActivityData& RecordOf(int event) {
  static const CommonActivityData none;
  const auto& records = GameCache::GameUserInfo->CommonActivityDataList;
  const auto found = records.find(event);
  return found == records.end() ? none : found->second;
}

// "2,35" means that the second dish is cooking and 35 of its ingredient are there. The dishes keep
// the order of the rows, and Gift relies on the laid table being the last.
Dinner Dinner::Of(std::string_view schedule) {
  const CommonActivityData& record = RecordOf(CommonActivityData::NyearNYF_ID);
  Dinner dinner;
  // Steps count from 1, so a smaller number is raised to the first dish.
  dinner.cooking = std::max(1, NumberAt(schedule, 0));
  dinner.there = NumberAt(schedule, 1);
  for (const ActivityCondition& row : GameCache::actConditions) {
    if (row.Type != DinnerType) continue;
    const std::string& fields = row.Param;
    dinner.dishes.push_back({.step = NumberAt(fields, 1),
                             .condition = row.ID,
                             .name = row.Dec,
                             .picture = NumberAt(fields, 2),
                             .ingredient = NumberAt(fields, 3),
                             .total = NumberAt(fields, 4),
                             .least = NumberAt(fields, 5),
                             .mine = UITool::GetConditionCurNum(
                                 row.Param, CommonActivityData::NyearIDAdd + CommonActivityData::NyearNYF_ID),
                             .claimed = RoleInfo::Holds(record.hasDraw, row.ID),
                             .gift = row.GetRewardShowDataList()});
  }
  return dinner;
}

// Searches by step and not by index. Null if no dish has the present step, which callers have to
// check.
const Dinner::Dish* Dinner::Now() const {
  const auto found = std::ranges::find(dishes, cooking, &Dish::step);
  return found == dishes.end() ? nullptr : &*found;
}

// With 100 asked and 35 there, 65 are missing. More than enough gives 0, and so does a step
// without a dish.
int Dinner::Missing() const { return Now() ? std::max(0, Now()->total - there) : 0; }

const Dinner::Dish* Dinner::Gift() const {
  const auto canTake = [this](const Dish& dish) {
    // Earlier dishes are done; the present one is done as soon as nothing is missing. If step 3
    // cooks and still lacks 20, step 2 can pay out and step 3 cannot.
    const bool done = dish.step < cooking || (dish.step == cooking && Missing() == 0);
    return done && !dish.claimed && dish.mine >= dish.least;
  };
  // Each entry begins with the step of a dish. The first one that can be taken wins, so the
  // record's order decides and not that of the dishes.
  for (const std::string_view given : Split(RecordOf(CommonActivityData::NyearNYF_ID).canDraw, ";")) {
    const auto dish = std::ranges::find(dishes, NumberAt(given, 0), &Dish::step);
    if (dish != dishes.end() && canTake(*dish)) return &*dish;
  }
  // The last dish is tried even if the record does not list it, but under the same conditions.
  return !dishes.empty() && canTake(dishes.back()) ? &dishes.back() : nullptr;
}

std::vector<RewardShowData> Dinner::Leftovers() const {
  std::vector<RewardShowData> left;
  // Dishes that ask for nothing in total are passed over, and so is the present one, whose
  // ingredient is still needed.
  for (const Dish& dish : dishes)
    if (const int count = UITool::GetItemNumber(dish.ingredient); dish.step < cooking && dish.total > 0 && count > 0)
      left.push_back({dish.ingredient, count, 0});
  return left;
}

LuckyMoney LuckyMoney::Now() {
  LuckyMoney money;
  const auto row = std::ranges::find(GameCache::actConditions, LuckyType, &ActivityCondition::Type);
  // Without a row the defaults stay: nothing saved, and `claimed` true, so that nothing is
  // offered.
  if (row == GameCache::actConditions.end()) return money;
  money.condition = row->ID;
  money.percent = NumberAt(row->Param, 1);
  money.most = NumberAt(row->Param, 2);
  const CommonActivityData& record = RecordOf(CommonActivityData::NyearYSQ_ID);
  // An empty field counts as claimed too; only a text that reads as 0 leaves something to collect.
  money.claimed = record.hasDraw.empty() || ToInt(record.hasDraw) != 0;
  // "2026-12-23 10:00:00,300;2026-12-22 08:00:00,50": the diamonds of each day, the present one first
  const auto entries = Split(record.canDraw, ";");
  // "Now" is the time of the first entry and not the clock. If it cannot be read, both amounts
  // stay 0.
  const auto now = TimeAction::Parse(Piece(entries[0], ",", 0));
  if (!now) return money;
  const auto saved = [&money](std::string_view entry) {
    // 300 diamonds at 20 percent save 60, but never more than the limit. The product is taken in
    // 64 bits, as a large sum times the percentage could pass the range of int before the
    // division.
    return std::min(money.most, static_cast<int>(int64_t{NumberAt(entry, 1)} * money.percent / 100));
  };
  money.today = saved(entries[0]);
  const DateTime today = std::chrono::floor<std::chrono::days>(*now), yesterday = today - std::chrono::days(1);
  // In the example above the second entry lies between the two midnights, so at 20 percent its 50
  // diamonds give 10. The first entry can't match, as it is not before its own midnight.
  const auto last = std::ranges::find_if(entries, [=](std::string_view entry) {
    const auto time = TimeAction::Parse(Piece(entry, ",", 0));
    return time && *time > yesterday && *time < today;  // midnight itself is neither day's
  });
  if (last != entries.end()) money.yesterday = saved(*last);
  return money;
}

GroupRule GroupRule::Of(int condition) {
  const ActivityCondition* const row = GameCache::actConditions.Find(condition);
  const std::string fields = row ? row->Param : std::string();
  return {NumberAt(fields, 1), NumberAt(fields, 2)};
}

// For this part the field holds a single number, not a list.
int OwnRecharge() { return ToInt(RecordOf(CommonActivityData::NyearTG_ID).canDraw); }

std::vector<Goal> GroupGoals(int group, int payers) {
  const CommonActivityData& record = RecordOf(CommonActivityData::NyearTG_ID);
  const int own = OwnRecharge();
  std::vector<Goal> goals;
  for (const ActivityCondition& row : GameCache::actConditions) {
    if (row.Type != GroupType || (group > 0 && row.SubType != group)) continue;
    // With 10 people and 500 diamonds asked, 12 payers and 300 of the player's own give 1 of 2.
    // The row's text has two places to fill: first the people, then the diamonds.
    const auto [people, diamonds] = GroupRule::Of(row.ID);
    // Two things count: enough people, and the own part.
    goals.push_back({.id = row.ID,
                     .now = (payers >= people) + (own >= diamonds),
                     .aim = 2,
                     .claimed = RoleInfo::Holds(record.hasDraw, row.ID),
                     .text = Format(row.Dec, Format("<color=#A9EA7CFF>{}</color>", people),
                                    Format("<color=#A9EA7CFF>{}</color>", diamonds)),
                     .rewards = row.GetRewardShowDataList()});
  }
  return goals;
}
