// What is claimed for levels, rank steps, days and daily tasks. The game's own goals say what is ready.
#include "core/TimeAction.h"
#include "data/CharacterService.h"
#include "data/EventTimes.h"
#include "data/GameCache.h"
#include "data/MapRows.h"
#include "data/RewardRows.h"
#include "data/Role.h"
#include "data/SmallTables.h"
#include "events/Goals.h"
#include "events/daily/MonthSign.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Neighbours.h"
#include "host/Purse.h"
#include "host/Records.h"
#include "host/Subject.h"

namespace host {

namespace {

constexpr int Rewards = 15;

// The goal that may be claimed now; otherwise the player is told.
const Goal* Ready(Link& link, const std::vector<Goal>& goals, int id) {
  // The result points into goals, so the caller has to keep the list in a variable until the claim
  // is done.
  const auto goal = std::ranges::find(goals, id, &Goal::id);
  if (goal != goals.end() && goal->Is() == ClaimState::Ready) return &*goal;
  link.Refuse(goal != goals.end() && goal->claimed ? "已经领取过了" : "还不能领取");
  return nullptr;
}

// A list of claims within a counter, between ";".
std::string WithClaim(const std::string& counter, size_t part, int id) {
  std::vector<std::string> parts;
  for (const std::string_view text : Split(counter, ";")) parts.emplace_back(text);
  // A counter "3;1" asked for part 2 grows to three parts first, so the claim gets a part of its
  // own and the earlier ones stay as they were. A longer counter is never cut.
  parts.resize(std::max(parts.size(), part + 1));
  parts[part] = Added(parts[part], std::to_string(id));
  return Join(parts, ";");
}

// Races of levels and steps

enum Race { Levels = 1, Steps };

int PlaceOf(Game& game, const Player& player, int race) {
  const auto score = [&](const Person& person) { return race == Levels ? person.level : person.step; };
  const int mine = score(PersonOf(player));
  int place = 1;
  // Only higher scores push him down, so equal ones share a place: with 60 against 70, 65 and 60
  // he is third. He is among the accounts too, but doesn't count against himself.
  for (const Person& person : Neighbours()) place += score(person) > mine;
  for (const auto& [account, other] : game.host.state.All()) place += score(PersonOf(*other)) > mine;
  return place;
}

// Where he stood when he first asked after the race; 0 while it runs.
int FinalRank(Game& game, Player& player, int race) {
  const auto event =
      std::ranges::find(GameCache::actTimes, static_cast<int>(ActivityTimeType::开服冲级冲阶赛), &ActivityTime::Type);
  if (event == GameCache::actTimes.end() || Runs(*event)) return 0;
  // The event's number is in the key beside the race, so levels and steps are kept apart, and an
  // event with another number is ranked anew.
  const std::string key = Format("{}_{}", event->Num, race);
  Json ranks = player.more["races"].IsNull() ? Json::Of({}) : player.more["races"];
  if (!ranks.Has(key)) {
    // Kept and saved at the first question, so the place stays as it is when levels and steps go
    // on rising afterwards.
    player.more.Set("races", ranks.Set(key, PlaceOf(game, player, race)));
    game.host.state.Save(player);
  }
  return player.more["races"][key].Int();
}

const Answer finalRank(Rewards, 16, [](Game& game, Link& link, const Json& request) {
  // The goals are built without being passed a player, so Ask for him comes before them. The
  // claims below keep this order as well.
  game.Ask(*link.player);
  link.Reply(Json::Of({{"succ", 1}, {"rank", FinalRank(game, *link.player, request["rtp"].Int())}}));
});

const Answer family(Rewards, [](Game& game, Link& link, const Json& request) {
  const RewardFamily* const kept = RewardFamily::Of(request["tp"].Int());
  // The claim is written with purse.Config further down, so a family that keeps its claims in
  // another record can't be claimed here.
  if (!kept || kept->record != &Role::roleConfig) return link.Refuse("没有这个奖励");
  game.Ask(*link.player);
  // A family without a race doesn't need a place, and asking for one would store it for nothing.
  const int rank = kept->race ? FinalRank(game, *link.player, kept->race) : 0;
  const std::vector<Goal> goals = RewardGoals(kept->type, rank);
  const Goal* const goal = Ready(link, goals, request["id"].Int());
  if (!goal) return;
  // The claims end with the same steps: the reward is given, the claim is marked, and both are
  // kept before the client hears that it went well. Without the mark the goal would stay ready and
  // could be claimed again.
  Purse purse(game, *link.player);
  purse.Give(goal->rewards);
  purse.Config(kept->claimed, WithClaim(purse.player.config[kept->claimed].String(), kept->part, goal->id));
  purse.Keep(Purse::Shown);
  link.Done();
});

// Daily tasks. What they bring in liveness counts for today and for the week.

Json DayTaskRecord(const Player& player) {
  // Who has no record yet gets one with nothing done and nothing claimed, so that callers can read
  // and add to its fields without asking whether it is there.
  const Json& record = player.records["daytask"];
  return record.IsNull() ? Json::Of({{"task", ""}, {"live", "0,0"}, {"liveReward", ""}}) : record;
}

// Sets the record and pushes the same one to the client, so that what he sees and what is kept
// don't drift apart. Changes to the record should go through here.
void KeepDayTasks(Purse& purse, const Json& record) {
  purse.player.records.Set("daytask", record);
  purse.Push(20, Json::Of({{"daytask", record}}));
}

// The first number is today's and the second the week's: "40,100" gives 40 and 100. A text with
// one number counts as a week of 0.
std::pair<int, int> LivenessOf(const Json& record) {
  const std::string live = record["live"].String();
  const auto parts = Split(live, ",");
  return {ToInt(parts[0]), parts.size() > 1 ? ToInt(parts[1]) : 0};
}

const Answer dayTask(Rewards, 15, [](Game& game, Link& link, const Json& request) {
  const int level = game.Ask(*link.player).roleInfo->level;
  const std::vector<Goal> goals = DayTasks();
  const Goal* const goal = Ready(link, goals, request["id"].Int());
  if (!goal) return;
  const TaskBase& task = GameCache::TaskBase[goal->id];
  // Refused before there is a purse, so nothing has been given or marked by then.
  if (level < task.Grade) return link.Refuse("等级不足");
  Purse purse(game, *link.player);
  purse.Give(goal->rewards);
  purse.Experience(task.ExperienceAt(level));
  Json record = DayTaskRecord(purse.player);
  const auto [today, week] = LivenessOf(record);
  record.Set("task", Added(record["task"].String(), std::to_string(goal->id)));
  // The same activity is added to both numbers: with "30,90" a task of 10 makes it "40,100".
  record.Set("live", Format("{},{}", today + task.activity, week + task.activity));
  KeepDayTasks(purse, record);
  purse.Count("a81", {}, task.activity);
  purse.Count("dayTaskNum", std::to_string(goal->id));
  purse.Keep(Purse::Shown);
  link.Done();
});

void ClaimBox(Game& game, Link& link, const Json& request) {
  game.Ask(*link.player);
  const std::vector<Goal> goals = RewardGoals(request["tp"].Int());
  const Goal* const goal = Ready(link, goals, request["id"].Int());
  if (!goal) return;
  Purse purse(game, *link.player);
  purse.Give(goal->rewards);
  Json record = DayTaskRecord(purse.player);
  // Boxes of the day and of the week share this one list. The new day below tells them apart by
  // looking the ids up among the week's boxes.
  KeepDayTasks(purse, record.Set("liveReward", Added(record["liveReward"].String(), std::to_string(goal->id))));
  purse.Keep(Purse::Shown);
  link.Done();
}
const Answer dayBox(Rewards, 10, ClaimBox), weekBox(Rewards, 11, ClaimBox);

// Both begin anew each day, and the week's on Monday.
const NewDay tasks([](Purse& purse, int days) {
  constexpr int WeekBoxes = 11, SignDays = 7;
  const auto today = std::chrono::floor<std::chrono::days>(TimeAction::GetCurSysTime());
  // The days since Monday, from 0 on a Monday to 6 on a Sunday. On a Wednesday it is 2: when 2
  // days have passed, the last one was this Monday and the week goes on; when 3 have passed, it
  // was Sunday and the week begins anew.
  const auto sinceMonday = static_cast<int>(std::chrono::weekday(today).iso_encoding()) - 1;
  Json record = DayTaskRecord(purse.player);
  const int week = days > sinceMonday ? 0 : LivenessOf(record).second;
  std::string kept;
  const std::string claimed = record["liveReward"].String();
  const RewardTable::Rows* const boxes = GameCache::Reward.Find(WeekBoxes);
  // Claims on the week's boxes stay while the week lasts, or they could be claimed twice. The
  // day's drop out of the list and can be claimed again.
  for (const std::string_view id : Split(claimed, ","))
    if (days <= sinceMonday && boxes && boxes->Find(ToInt(id))) kept = Added(kept, id);
  KeepDayTasks(purse, Json::Of({{"refush", 1}, {"task", ""}, {"live", Format("0,{}", week)}, {"liveReward", kept}}));

  const std::string sign = purse.player.config["sign7"].String();
  const auto parts = Split(sign, ";");
  // The text may have fewer than three parts, and a missing one reads as empty.
  const auto part = [&](size_t index) { return index < parts.size() ? parts[index] : std::string_view(); };
  // The first part grows by one up to 7, however many days have passed, and the other two are
  // carried over. "3;1,2" becomes "4;1,2;".
  purse.Config("sign7", Format("{};{};{}", std::min(SignDays, ToInt(part(0)) + 1), part(1), part(2)));
});

// Signing in: weeks of seven days, each with a reward. A missed day only delays the next.

struct SignedDays {
  int count = 0;
  bool today = false;
  // Counts from 0 to the day that is shown: the one signed today, or else the next to sign. With 8
  // signs, the last of them today, it is 7, which is day 1 of week 2; tomorrow it is 8, day 2. The
  // lower bound keeps a count of 0 from going below the first day.
  int Index() const { return std::max(0, count - (today ? 1 : 0)); }
  int Week() const {
    constexpr int Weeks = 5;
    // After five weeks the rewards start over: index 35 is week 1 again.
    return Index() / 7 % Weeks + 1;
  }
  int Day() const { return Index() % 7 + 1; }
};

SignedDays SignsOf(const Player& player) {
  const Json& signs = player.more["signs"];
  // The day of the last sign is compared with the player's current day, so nothing has to be reset
  // when a day begins.
  return {signs["count"].Int(), signs["day"].Int() == player.more["day"].Int()};
}

const Answer signs(Rewards, 12, [](Game&, Link& link, const Json&) {
  const SignedDays days = SignsOf(*link.player);
  link.Reply(Json::Of({{"succ", 1}, {"week", days.Week()}, {"day", days.Day()}, {"isSign", days.today ? 1 : 0}}));
});

const Answer sign(Rewards, 1, [](Game& game, Link& link, const Json&) {
  game.Ask(*link.player);
  const SignedDays days = SignsOf(*link.player);
  if (days.today) return link.Refuse("今日已签到");
  const std::vector<Goal> week = SignWeek(days.Week(), days.Day(), false);
  // The goals of a week go by the number of the day, so the day serves as the id.
  const Goal* const today = Ready(link, week, days.Day());
  if (!today) return;
  Purse purse(game, *link.player);
  purse.Give(today->rewards);
  // The day is stamped together with the count; that stamp is what makes SignsOf say that today is
  // done.
  purse.player.more.Set("signs", Json::Of({{"count", days.count + 1}, {"day", purse.player.more["day"]}}));
  // Here the count is within the week, and the seventh sign makes it 0. Now() is in milliseconds,
  // and the text is made from seconds.
  purse.Config("sign", Format("{},{}", (days.count + 1) % 7, TimeText(Now() / 1000)));
  purse.Keep(Purse::Shown);
  link.Done();
});

const Answer signMonth("MonthSignIn", [](Game& game, Link& link, const Json&) {
  game.Ask(*link.player);
  const MonthSign month = MonthSign::Now();
  // The client doesn't name a day: the first one that is ready is taken, and when there is none,
  // he has signed already.
  const auto day = std::ranges::find(month.days, ClaimState::Ready, &Goal::Is);
  if (day == month.days.end()) return link.Refuse("今日已签到");
  Purse purse(game, *link.player);
  purse.Give(day->rewards);
  purse.Config("cp7", Format("{}|0|{}", month.count + 1, TimeText(Now() / 1000)));
  // The count is from before this sign, so 0 means that a new run of signs begins. The series
  // claimed in the last run are forgotten, or they would still count as claimed in this one.
  if (month.count == 0) purse.Config("cp8", "");
  purse.Keep(Purse::Shown);
  link.Done();
});

const Answer signSeries("GetSeriesSignReward", [](Game& game, Link& link, const Json& request) {
  game.Ask(*link.player);
  const MonthSign month = MonthSign::Now();
  const Goal* const goal = Ready(link, month.series, request["dr"].Int());
  if (!goal) return;
  Purse purse(game, *link.player);
  purse.Give(goal->rewards);
  const std::string claimed = purse.player.config["cp8"].String();
  // The first claim stands alone, so that the list doesn't begin with an empty part.
  purse.Config("cp8", claimed.empty() ? std::to_string(goal->id) : Format("{};{}", claimed, goal->id));
  purse.Keep(Purse::Shown);
  link.Done();
});

// Levels: a gift for each, and the tasks on the way to it.

const Answer levelGift("GetReward", [](Game& game, Link& link, const Json& request) {
  game.Ask(*link.player);
  const std::vector<Goal> gifts = LevelGifts();
  const Goal* const gift = Ready(link, gifts, request["id"].Int());
  if (!gift) return;
  Purse purse(game, *link.player);
  purse.Give(gift->rewards);
  const std::string claimed = purse.player.config["cp6"].String();
  // What is kept is the gift's aim, not the id it was asked by, unlike in vipGift below, which
  // keeps the id.
  purse.Config("cp6", claimed.empty() ? std::to_string(gift->aim) : Format("{};{}", claimed, gift->aim));
  purse.Keep(Purse::Shown);
  link.Done();
});

const Answer vipGift("GetVipPackage", [](Game& game, Link& link, const Json& request) {
  game.Ask(*link.player);
  const std::vector<Goal> gifts = VipGifts();
  const Goal* const gift = Ready(link, gifts, request["grade"].Int());
  if (!gift) return;
  Purse purse(game, *link.player);
  purse.Give(gift->rewards);
  const std::string claimed = purse.player.config["cp5"].String();
  purse.Config("cp5", claimed.empty() ? std::to_string(gift->id) : Format("{};{}", claimed, gift->id));
  purse.Keep(Purse::Shown);
  link.Done();
});

// Boxes for those who stay a while, each day from the first one on.

struct OnlineBox {
  int opensAfter = 0;  // seconds
  std::vector<RewardShowData> inside;
};
// Those that loop come again and again after the last one.
OnlineBox BoxAfter(int opened) {
  std::vector<OnlineBox> boxes;
  // Rows that follow each other with the same time make one box with several rewards, so equal
  // times have to stand together in the table. Rows of 60, 60 and 300 seconds give two boxes, the
  // first with two rewards.
  for (const Xnzxlh& row : SmallTables::OnlineBoxes) {
    if (boxes.empty() || boxes.back().opensAfter != row.TimeLong) boxes.push_back({row.TimeLong});
    boxes.back().inside.push_back({row.Reward, row.Rewardnumber, 0});
  }
  // Past the end the last box is given again: with two boxes, 7 opened still leads to the second.
  // An empty table makes at throw.
  return boxes.at(std::min(static_cast<size_t>(opened), boxes.size() - 1));
}

const NewDay newBox([](Purse& purse, int) {
  // The time to open is kept as a moment in seconds, not as a wait, so it runs on without anything
  // counting it down.
  purse.player.more.Set("box", Json::Of({{"count", 0}, {"opens", Now() / 1000 + BoxAfter(0).opensAfter}}));
});
const Answer onlineBox("GetNewYearReward", [](Game& game, Link& link, const Json& request) {
  constexpr int Claim = 1;
  game.Ask(*link.player);
  Purse purse(game, *link.player);
  const int64_t now = Now() / 1000;
  Json box = purse.player.more["box"];
  const int64_t left = box["opens"].Long() - now;
  // With another tp nothing is given, and the reply only tells how long is left.
  if (request["tp"].Int() == Claim) {
    if (left > 0) return link.Refuse("累计时长不足！");
    const int count = box["count"].Int();
    purse.Give(BoxAfter(count).inside);
    // The next wait starts from the claim, not from when this box could first be opened, so boxes
    // don't pile up for who comes late.
    box.Set("count", count + 1).Set("opens", now + BoxAfter(count + 1).opensAfter);
  }
  purse.player.more.Set("box", box);
  purse.Keep(Purse::Shown);
  link.Reply(Json::Of({{"succ", 1}, {"left", std::max<int64_t>(0, box["opens"].Long() - now)}}));
});

const Answer levelTask(27, 12, [](Game& game, Link& link, const Json& request) {
  const int id = request["ltid"].Int(), reached = game.Ask(*link.player).roleInfo->level;
  const auto holds = [id](const auto& group) { return std::ranges::count(group.rows, id, &LevelMapData::id) > 0; };
  // The request names only the task. Its group is the one that holds it, and the group's key is
  // the level he must have reached.
  const auto group = std::ranges::find_if(GameCache::LevelMapDataList, holds);
  if (group == GameCache::LevelMapDataList.end() || group->key > reached) return link.Refuse("等级不足");
  const std::vector<Goal> goals = LevelTasks(group->key);
  const Goal* const goal = Ready(link, goals, id);
  if (!goal) return;
  Purse purse(game, *link.player);
  purse.Give(goal->rewards);
  // The list is built anew in the same order: the entry of this level gets the claim, and the
  // others go over unchanged.
  Json list = Json::List({});
  for (Json entry : purse.player.records["levelTaskList"]) {
    if (entry["level"].Int() == group->key) entry.Set("hasdraw", Added(entry["hasdraw"].String(), std::to_string(id)));
    list.Add(entry);
  }
  purse.player.records.Set("levelTaskList", list);
  // Comes after the list is set, so that the progress told has this claim in it.
  TellProgress(purse);
  purse.Keep(Purse::Shown);
  link.Done();
});

}  // namespace

}  // namespace host
