// Achievements: reached when the game's own conditions say so, collected one by one, and worth levels of their own.
#include "data/GameCache.h"
#include "data/RewardRows.h"
#include "data/Role.h"
#include "engine/base/text.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Purse.h"
#include "host/Subject.h"
#include "ui/UITool.h"

namespace host {

namespace {

// Finds achievements that have been reached and pays for them when the player asks. Counted
// events, fights and logins lead through LookSoon to a delayed Look, which writes reached ids into
// the player's record. Collecting checks that record, pays, marks the id as taken and turns points
// into levels, whose gifts are claimed by a request of their own. StateOf reads the record and
// Keep writes it back.
constexpr int Reward = 15, Changed = 20, AchievementLevels = 2;

// In Player::records: {"achive":{"completeAchieve","aCompleteInfo","achieveLv","achieveLvReward"}}
Json StateOf(const Player& player) {
  return player.records.Has("achive") ? player.records["achive"] : Json::Of({{"achieveLv", "1,0"}});
}
// Stores the whole state but tells the client just the keys in told. They have to be copied out
// first, because the state is moved into the records afterwards.
void Keep(Purse& purse, Json state, std::initializer_list<const char*> told) {
  Json change = Json::Of({});
  for (const char* const key : told) change.Set(key, state[key]);
  purse.player.records.Set("achive", std::move(state));
  purse.Push(Changed, Json::Of({{"achive", change}}));
}

// The separator goes between entries, so an empty list takes the entry alone: "" becomes "7,1",
// then "7,1;9,1".
void Append(Json& state, const char* key, const std::string& entry, const char* between) {
  const std::string old = state[key].String();
  state.Set(key, old.empty() ? entry : old + between + entry);
}

// The semicolon put in front lets the first entry match like the others, and both delimiters keep
// id 12 from being found in ";112,".
bool IsComplete(const Json& state, int id) {
  return Contains(";" + state["completeAchieve"].String(), Format(";{},", id));
}

// What counters, levels or belongings have brought since the last look.
void Look(Game& game, Player& player) {
  game.Ask(player);
  Json state = StateOf(player);
  bool isNew = false;
  for (const AchieveBase& row : GameCache::AchieveBaseDatas) {
    if (IsComplete(state, row.ID)) continue;
    if (UITool::GetAchieveConditionCurNum(row) < UITool::GetAchieveConditionTargetNum(row)) continue;
    Append(state, "completeAchieve", Format("{},{}", row.ID, TimeText(Now() / 1000)), ";");
    isNew = true;
  }
  // Without news no purse is made and nothing is pushed.
  if (!isNew) return;
  Purse purse(game, player);
  Keep(purse, state, {"completeAchieve"});
  purse.Keep();
}

// Soon, and once for all that one change counts.
void LookSoon(Game& game, int role) {
  // Roles whose look is already planned; further events before it runs are covered by that one.
  static std::set<int> waiting;
  if (!waiting.insert(role).second) return;
  game.host.After(0.3, [&game, role] {
    // Taken out before looking, so that whatever is counted from here on can plan another look.
    // The player is found again by id, as he may be gone by now.
    waiting.erase(role);
    if (Player* const player = game.host.state.ById(role)) Look(game, *player);
  });
}

const OnCount counted([](Purse& purse, const Counted&) { LookSoon(purse.game, purse.player.id); });
const AfterFight fought([](Purse& purse, const FightReport&) { LookSoon(purse.game, purse.player.id); });
const AtLogin came([](Game& game, Link& link) { LookSoon(game, link.player->id); });

const LoginPart levels([](Game&, const Player& player, Json& reply) { reply.Set("achive", StateOf(player)); });

const Answer collect(Reward, 13, [](Game& game, Link& link, const Json& request) {
  const AchieveBase* const row = GameCache::AchieveBaseDatas.Find(request["id"].Int());
  Json state = StateOf(*link.player);
  if (!row || !IsComplete(state, row->ID)) return link.Refuse("还没有达成");
  const std::string mark = Format("{},1", row->ID);
  // Semicolons on both sides make whole entries match: "2,1" isn't found in "12,1".
  if (Contains(";" + state["aCompleteInfo"].String() + ";", ";" + mark + ";")) return link.Refuse("已经领取过了");
  game.Ask(*link.player);
  Purse purse(game, *link.player);
  purse.Give(row->GetReward());
  if (row->GetTitle()) purse.Give(row->GetTitle(), 1);
  Append(state, "aCompleteInfo", mark, ";");

  // Kept in a variable because the fields are views into it.
  const std::string text = state["achieveLv"].String();
  const auto fields = Split(text, ",");
  int level = std::max(1, ToInt(fields[0])), points = (fields.size() > 1 ? ToInt(fields[1]) : 0) + row->Achievement;
  const auto need = [&level] {
    for (const LvExp& step : GameCache::LvExp)
      if (step.Type == AchievementLevels && step.Grade == level) return step.UpExp;
    return 0;  // the last one
  };
  // Points left over count for the next level, and one achievement may bring several. With 8
  // points, 5 more and a need of 10, the level rises by one and 3 points stay. A need of 0 ends
  // the loop at the last level, where points just add up.
  for (int next = need(); next > 0 && points >= next; next = need()) points -= next, ++level;
  state.Set("achieveLv", Format("{},{}", level, points));
  purse.Count("achiReceive");
  Keep(purse, state, {"aCompleteInfo", "achieveLv"});
  purse.Keep(Purse::Shown);
  link.Done();
});

const Answer levelGift(Reward, 14, [](Game& game, Link& link, const Json& request) {
  const int grade = request["id"].Int();
  Json state = StateOf(*link.player);
  const auto row = std::ranges::find_if(
      GameCache::LvExp, [grade](const LvExp& step) { return step.Type == AchievementLevels && step.Grade == grade; });
  const std::string level = state["achieveLv"].String(), claimed = state["achieveLvReward"].String();
  // Any grade up to the present level can be claimed, in whatever order; a missing level counts as
  // 1.
  if (row == GameCache::LvExp.end() || grade > std::max(1, ToInt(Split(level, ",")[0])))
    return link.Refuse("未达到成就等级");
  if (RoleInfo::Holds(claimed, grade)) return link.Refuse("已经领取过了");
  Purse purse(game, *link.player);
  const SexRewards gifts = ReadRewards({"Reward", row->Reward}, {.lenient = true});
  purse.Give(link.player->info["sex"].Int() == 1 ? gifts.man : gifts.woman);
  Append(state, "achieveLvReward", std::to_string(grade), ",");
  Keep(purse, state, {"achieveLvReward"});
  purse.Keep(Purse::Shown);
  link.Done();
});

}  // namespace

}  // namespace host
