// The New Year's event: a dinner that all cook, recharging together, lucky money and red packets. Made-up neighbours
// take part, so that nobody is alone.
#include "events/newyear/NewYear.h"
#include "core/GameCache.h"
#include "core/TimeAction.h"
#include "data/CommonActivityData.h"
#include "data/EventTimes.h"
#include "data/ShopRows.h"
#include "engine/base/random.h"
#include "events/newyear/RedPacket.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Neighbours.h"
#include "host/Purse.h"
#include "host/Records.h"
#include "host/Shops.h"
#include "host/Subject.h"
#include "host/Written.h"

namespace host {

namespace {

constexpr int NewYear = 35, Diamonds = 2;

bool Running(Link& link) {
  if (RunningEvent(ActivityTimeType::春节活动)) return true;
  link.Refuse("活动已经结束");
  return false;
}

int Edition() {
  const ActivityTime* const event = RunningEvent(ActivityTimeType::春节活动);
  return event ? event->Num : 0;
}

// The dinner. Neighbours bring something all the time.

std::string Schedule(Game& game) {
  constexpr int64_t SecondsForOne = 15;
  const Json& kept = game.host.state.Shared("dinner");
  const int64_t now = Now() / 1000;
  int step = 1, there = 0;
  int64_t since = now;
  if (kept["edition"].Int() == Edition())
    step = kept["step"].Int(), there = kept["there"].Int(), since = kept["since"].Long();
  const int64_t more = (now - since) / SecondsForOne;
  there += static_cast<int>(std::min<int64_t>(more, 1000));
  since += more * SecondsForOne;
  const Dinner dinner = Dinner::Of(Format("{},{}", step, there));
  while (step < static_cast<int>(dinner.dishes.size()) && there >= dinner.dishes[static_cast<size_t>(step) - 1].total)
    there -= dinner.dishes[static_cast<size_t>(step++) - 1].total;
  if (step >= static_cast<int>(dinner.dishes.size())) there = 0;
  const Json state = Json::Of({{"edition", Edition()}, {"step", step}, {"there", there}, {"since", since}});
  if (!(state == kept)) game.host.state.Share("dinner", state);
  return Format("{},{}", step, there);
}

const Answer schedule(NewYear, 1, [](Game& game, Link& link, const Json&) {
  game.Ask(*link.player);
  link.Reply(Json::Of({{"succ", 1}, {"schedule", Schedule(game)}}));
});

const Answer submit(NewYear, 3, [](Game& game, Link& link, const Json& request) {
  game.Ask(*link.player);
  if (!Running(link)) return;
  const Dinner dinner = Dinner::Of(Schedule(game));
  const Dinner::Dish* const dish = dinner.Now();
  if (!dish || dish->condition != request["cid"].Int() || dinner.Missing() == 0) return link.Refuse("这道菜已经做好了");
  const int amount = std::min(request["fNum"].Int(), dinner.Missing());
  if (amount < 1) return link.Refuse("请选择数量");
  Purse purse(game, *link.player);
  if (!purse.Pay(dish->ingredient, amount)) return link.Refuse("当前道具数量不足");
  EventRecord record = EventRecord::Of(purse.player, CommonActivityData::NyearNYF_ID);
  std::string mine = Format("{},{}", dish->step, dish->mine + amount);
  for (const std::string_view entry : Split(record.candraw, ";"))
    if (!entry.empty() && !entry.starts_with(Format("{},", dish->step))) mine += ";" + std::string(entry);
  record.candraw = mine;
  record.Put(purse, CommonActivityData::NyearNYF_ID);
  purse.Keep();
  Json state = game.host.state.Shared("dinner");
  game.host.state.Share("dinner", state.Set("there", state["there"].Int() + amount));
  link.Done();
});

const Answer dinnerGift(NewYear, 4, [](Game& game, Link& link, const Json& request) {
  game.Ask(*link.player);
  if (!Running(link)) return;
  const Dinner dinner = Dinner::Of(Schedule(game));
  const Dinner::Dish* const gift = dinner.Gift();
  if (!gift || gift->condition != request["cid"].Int()) return link.Refuse("还不能领取");
  Purse purse(game, *link.player);
  purse.Give(gift->gift);
  EventRecord record = EventRecord::Of(purse.player, CommonActivityData::NyearNYF_ID);
  record.hasdraw = Added(record.hasdraw, std::to_string(gift->condition));
  record.Put(purse, CommonActivityData::NyearNYF_ID);
  purse.Keep(Purse::Shown);
  link.Done();
});

const Answer leftovers(NewYear, 6, [](Game& game, Link& link, const Json&) {
  constexpr int Gold = 1, ForEach = 100;
  game.Ask(*link.player);
  const std::vector<RewardShowData> left = Dinner::Of(Schedule(game)).Leftovers();
  if (left.empty()) return link.Refuse("没有可以兑换的食材");
  Purse purse(game, *link.player);
  for (const RewardShowData& item : left)
    if (purse.Pay(item.ItemId, item.ItemNum)) purse.Give(Gold, item.ItemNum * ForEach);
  purse.Keep(Purse::Shown);
  link.Done();
});

// Recharging together

int Payers(Game& game) {
  constexpr int AtFirst = 8;
  constexpr auto EachNext = std::chrono::minutes(20);
  const ActivityTime* const event = RunningEvent(ActivityTimeType::春节活动);
  const auto start = event ? TimeAction::Parse(event->StartTime) : std::nullopt;
  int payers = AtFirst;
  if (start) payers += static_cast<int>((TimeAction::GetCurSysTime() - *start) / EachNext);
  for (const auto& [account, player] : game.host.state.All())
    payers += ToInt(EventRecord::Of(*player, CommonActivityData::NyearTG_ID).candraw) > 0;
  return payers;
}

const Answer payers(NewYear, 2, [](Game& game, Link& link, const Json&) {
  game.Ask(*link.player);
  link.Reply(Json::Of({{"succ", 1}, {"rn", Payers(game)}}));
});

const Answer groupReward(NewYear, 5, [](Game& game, Link& link, const Json& request) {
  game.Ask(*link.player);
  if (!Running(link)) return;
  const int id = request["cid"].Int();
  const ActivityCondition* const row = GameCache::actConditions.Find(id);
  const std::vector<Goal> goals = row ? GroupGoals(row->SubType, Payers(game)) : std::vector<Goal>();
  const auto goal = std::ranges::find(goals, id, &Goal::id);
  if (goal == goals.end() || goal->Is() != ClaimState::Ready) return link.Refuse("还不能领取");
  Purse purse(game, *link.player);
  purse.Give(goal->rewards);
  EventRecord record = EventRecord::Of(purse.player, CommonActivityData::NyearTG_ID);
  record.hasdraw = Added(record.hasdraw, std::to_string(id));
  record.Put(purse, CommonActivityData::NyearTG_ID);
  purse.Keep(Purse::Shown);
  link.Done();
});

const Recharged recharged([](Purse& purse, const Recharge& pack) {
  EventRecord record = EventRecord::Of(purse.player, CommonActivityData::NyearTG_ID);
  record.candraw = std::to_string(ToInt(record.candraw) + pack.num);
  record.Put(purse, CommonActivityData::NyearTG_ID);
});

// Lucky money: what each day's diamonds were, the newest first.

void CountSpent(Purse& purse, int diamonds) {
  EventRecord record = EventRecord::Of(purse.player, CommonActivityData::NyearYSQ_ID);
  const std::string now = TimeText(Now() / 1000), today = now.substr(0, now.find(' '));
  const std::string before = record.candraw;
  const auto entries = Split(before, ";");
  const bool same = entries[0].starts_with(today);
  const auto newest = Split(entries[0], ",");
  const int spent = diamonds + (same && newest.size() > 1 ? ToInt(newest[1]) : 0);
  record.candraw = Format("{},{}", now, spent);
  const size_t yesterday = same ? 1 : 0;
  if (yesterday < entries.size() && !entries[yesterday].empty())
    record.candraw += ";" + std::string(entries[yesterday]);
  if (!same) record.hasdraw = "0";
  record.Put(purse, CommonActivityData::NyearYSQ_ID);
}

const OnCount spent([](Purse& purse, const Counted& counted) {
  if (counted.key == "cost" && counted.what == "2") CountSpent(purse, counted.by);
});
const NewDay saved([](Purse& purse, int) { CountSpent(purse, 0); });

const Answer luckyMoney(NewYear, 7, [](Game& game, Link& link, const Json&) {
  game.Ask(*link.player);
  if (!Running(link)) return;
  const LuckyMoney money = LuckyMoney::Now();
  if (money.claimed || money.yesterday < 1) return link.Refuse("昨日没有可领取的压岁钱哦");
  Purse purse(game, *link.player);
  purse.Give(Diamonds, money.yesterday);
  EventRecord record = EventRecord::Of(purse.player, CommonActivityData::NyearYSQ_ID);
  record.hasdraw = "1";
  record.Put(purse, CommonActivityData::NyearYSQ_ID);
  purse.Keep(Purse::Shown);
  link.Done();
});

// Red packets. One is {"id", "sender", "value", "copies", "stime", "content", "takes":[{"id", "goldNum"}]}.

constexpr size_t MostPackets = 24;

int Left(const Json& packet) {
  int left = packet["value"].Int();
  for (const Json& take : packet["takes"]) left -= take["goldNum"].Int();
  return left;
}
int SharesLeft(const Json& packet) { return packet["copies"].Int() - static_cast<int>(packet["takes"].Size()); }
bool Took(const Json& packet, int role) {
  return std::ranges::any_of(packet["takes"].Items(), [role](const Json& take) { return take["id"].Int() == role; });
}

// The last share is all that is left; others are up to twice the average.
Json Take(Json packet, int role) {
  const int shares = SharesLeft(packet), left = Left(packet);
  const int num = shares <= 1 ? left : Random::Range(1, std::max(2, 2 * left / shares));
  Json takes = Json::List({});
  for (const Json& take : packet["takes"]) takes.Add(take);
  takes.Add(Json::Of({{"id", role}, {"goldNum", num}}));
  return packet.Set("takes", takes);
}

Json NewPacket(int id, int sender, int value, int copies, int64_t opens, const std::string& wish) {
  return Json::Of({{"id", id},
                   {"sender", sender},
                   {"value", value},
                   {"copies", copies},
                   {"stime", opens},
                   {"content", wish},
                   {"takes", Json::List({})}});
}

// Those that there are now: neighbours send and grab some, and the event has one for each hour.
Json Packets(Game& game) {
  constexpr int64_t Hour = 3600, OfANeighbour = 10 * 60, Reaction = 90;
  constexpr int AtFirst = 5;
  constexpr const char* Wishes[] = {"恭喜发财", "新年快乐", "手气满满", "墨海见！"};
  const int64_t now = Now() / 1000;
  Json state = game.host.state.Shared("packets");
  int next = std::max(1, state["next"].Int());
  int64_t hour = state["hour"].Long(), sent = state["sent"].Long();
  std::vector<Json> list;
  for (const Json& packet : state["list"]) {
    Json changed = packet;
    // Others need a while.
    while (SharesLeft(changed) > 0 &&
           now > changed["stime"].Long() + Reaction * static_cast<int64_t>(changed["takes"].Size() + 1))
      changed =
          Take(changed, Neighbours()[static_cast<size_t>(Random::Range(0, static_cast<int>(Neighbours().size())))].id);
    list.push_back(changed);
  }
  if (hour != now / Hour) {
    hour = now / Hour;
    list.push_back(NewPacket(next++, -1, 200, 10, now + 30, "每个整点都有红包"));
  }
  const int more = sent == 0 ? AtFirst : now - sent > OfANeighbour;
  if (more > 0) sent = now;
  for (int i = 0; i < more; ++i) {
    const auto& person = Neighbours()[static_cast<size_t>(Random::Range(0, static_cast<int>(Neighbours().size())))];
    list.push_back(NewPacket(next++, person.id, 50, 5, now + 20 * (i + 1),
                             Wishes[Random::Range(0, static_cast<int>(std::size(Wishes)))]));
  }
  while (list.size() > MostPackets) list.erase(list.begin());
  Json kept = Json::List({});
  for (const Json& packet : list) kept.Add(packet);
  state = Json::Of({{"next", next}, {"hour", hour}, {"sent", sent}, {"list", kept}});
  game.host.state.Share("packets", state);
  return state;
}

std::string NameOf(Game& game, int role) {
  const auto person = PersonOf(game, role);
  return person ? person->name : std::string();
}

std::string Luckiest(Game& game, const Json& packet) {
  int best = 0, role = 0;
  for (const Json& take : packet["takes"])
    if (take["goldNum"].Int() > best) best = take["goldNum"].Int(), role = take["id"].Int();
  return NameOf(game, role);
}

const Answer packets(NewYear, 8, [](Game& game, Link& link, const Json&) {
  Json list = Json::List({});
  const Json state = Packets(game);
  const auto& all = state["list"].Items();
  for (auto packet = all.rbegin(); packet != all.rend(); ++packet) {
    int got = 0;
    for (const Json& take : (*packet)["takes"])
      if (take["id"].Int() == link.player->id) got = take["goldNum"].Int();
    const int sender = (*packet)["sender"].Int();
    list.Add(Json::Of({{"id", (*packet)["id"]},
                       {"sender", sender},
                       {"copies", (*packet)["copies"]},
                       {"num", static_cast<int>((*packet)["takes"].Size())},
                       {"stime", (*packet)["stime"]},
                       {"isreceive", got > 0 ? 1 : 0},
                       {"sname", sender > 0 ? NameOf(game, sender) : ""},
                       {"content", (*packet)["content"]},
                       {"value", (*packet)["value"]},
                       {"getnum", got},
                       {"mname", Luckiest(game, *packet)}}));
  }
  link.Reply(Json::Of({{"succ", 1}, {"list", list}}));
});

// "sent,got" of today
void CountPackets(EventRecord& record, int sent, int got) {
  const std::string before = record.otherparam;
  const auto fields = Split(before, ",");
  record.otherparam = Format("{},{}", ToInt(fields[0]) + sent, (fields.size() > 1 ? ToInt(fields[1]) : 0) + got);
}

const NewDay noPackets([](Purse& purse, int) {
  EventRecord record = EventRecord::Of(purse.player, CommonActivityData::NyearQHB_ID);
  record.otherparam = "0,0";
  record.Put(purse, CommonActivityData::NyearQHB_ID);
});

const Answer sendPacket(NewYear, 9, [](Game& game, Link& link, const Json& request) {
  constexpr int LeastShare = 10;
  constexpr int64_t OpensAfter = 30;
  constexpr size_t LongestWish = 20;
  game.Ask(*link.player);
  if (!Running(link)) return;
  const RedPacketRules rules = RedPacketRules::Now();
  const int need = request["rnum"].Int(), copies = request["copies"].Int();
  if (need < 1 || need > rules.most || copies < rules.fewest || copies > need * rules.worth / LeastShare)
    return link.Refuse("红包的数量不对");
  const int value = need * rules.worth;
  Purse purse(game, *link.player);
  EventRecord record = EventRecord::Of(purse.player, CommonActivityData::NyearQHB_ID);
  if (ToInt(Split(record.otherparam, ",")[0]) >= rules.perDay) return link.Refuse("已经达到今日发送数量最大值");
  if (!purse.Pay(rules.item, need) || !purse.Pay(Diamonds, value)) return link.Refuse("红纸或钻石不足");
  CountPackets(record, 1, 0);
  record.Put(purse, CommonActivityData::NyearQHB_ID);
  purse.Keep();
  Json state = Packets(game);
  const int id = state["next"].Int();
  const int64_t opens = Now() / 1000 + OpensAfter;
  Json list = Json::List({});
  for (const Json& packet : state["list"]) list.Add(packet);
  const std::string wish = Written(request["ct"], LongestWish).value_or("恭喜发财");
  list.Add(NewPacket(id, purse.player.id, value, copies, opens, wish));
  game.host.state.Share("packets", state.Set("next", id + 1).Set("list", list));
  link.Reply(Json::Of({{"succ", 1}, {"nrbid", id}, {"nrbtime", std::to_string(opens)}}));
});

const Answer grabPacket(NewYear, 10, [](Game& game, Link& link, const Json& request) {
  game.Ask(*link.player);
  if (!Running(link)) return;
  const int role = link.player->id, id = request["bagId"].Int();
  Json state = Packets(game), list = Json::List({}), grabbed;
  int got = 0;
  for (const Json& packet : state["list"]) {
    if (packet["id"].Int() != id) {
      list.Add(packet);
      continue;
    }
    if (Took(packet, role)) return link.Refuse("你已经抢过这个红包了");
    if (Now() / 1000 < packet["stime"].Long()) return link.Refuse("还没开抢哦，注意看倒计时");
    grabbed = SharesLeft(packet) > 0 ? Take(packet, role) : packet;
    if (Took(grabbed, role)) got = grabbed["takes"].Items().back()["goldNum"].Int();
    list.Add(grabbed);
  }
  if (grabbed.IsNull()) return link.Refuse("红包已经过期了");
  const bool world = grabbed["sender"].Int() >= 0;
  Purse purse(game, *link.player);
  EventRecord record = EventRecord::Of(purse.player, CommonActivityData::NyearQHB_ID);
  const auto today = Split(record.otherparam, ",");
  if (world && today.size() > 1 && ToInt(today[1]) >= RedPacketRules::Now().grabsPerDay)
    return link.Refuse("已经达到今日领取活动红包上限");
  if (got > 0) {
    constexpr size_t Longest = 30;  // entries
    purse.Give(Diamonds, got);
    CountPackets(record, 0, world ? 1 : 0);
    std::string history = Format("{},{},{}", TimeText(Now() / 1000), got, id);
    size_t count = 1;
    for (const std::string_view entry : Split(record.hasdraw, ";"))
      if (!entry.empty() && count++ < Longest) history += ";" + std::string(entry);
    record.hasdraw = history;
    record.Put(purse, CommonActivityData::NyearQHB_ID);
    purse.Keep();
    game.host.state.Share("packets", state.Set("list", list));
  }
  link.Reply(Json::Of({{"succ", 1},
                       {"ggn", got},
                       {"gtn", static_cast<int>(grabbed["takes"].Size())},
                       {"mn", Luckiest(game, grabbed)}}));
});

const Answer packetDetails(NewYear, 11, [](Game& game, Link& link, const Json& request) {
  const Json state = Packets(game);
  for (const Json& packet : state["list"]) {
    if (packet["id"].Int() != request["bagId"].Int()) continue;
    Json shares = Json::List({});
    for (const Json& take : packet["takes"]) {
      const auto person = PersonOf(game, take["id"].Int());
      if (!person) continue;
      shares.Add(Json::Of(
          {{"id", person->id}, {"info", person->Info()}, {"equip", person->equips}, {"goldNum", take["goldNum"]}}));
    }
    Json reply = Json::Of({{"succ", 1}, {"rlist", shares}});
    if (const auto sender = PersonOf(game, packet["sender"].Int()))
      reply.Set("sinfo", sender->Info()).Set("sequip", sender->equips);
    return link.Reply(reply);
  }
  link.Refuse("红包已经过期了");
});

}  // namespace

}  // namespace host
