// The New Year's red packets. Made-up neighbours send and grab them, too, so that nobody is alone.
#include "data/CommonActivityData.h"
#include "engine/base/random.h"
#include "events/newyear/RedPacket.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Neighbours.h"
#include "host/NewYear.h"
#include "host/Purse.h"
#include "host/Records.h"
#include "host/Subject.h"
#include "host/Written.h"

namespace host {

namespace {

// One is {"id", "sender", "value", "copies", "stime", "content", "takes":[{"id", "goldNum"}]}.

constexpr size_t MostPackets = 24;

int Left(const Json& packet) {
  // What was taken is subtracted each time: 50 with shares of 12 and 9 leaves 29.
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
  // With 50 left in 5 shares the range is 1 to 20, and Range leaves out its upper bound, as where
  // it picks an index. So something remains for each later share, as long as there was at least
  // one for each.
  const int num = shares <= 1 ? left : Random::Range(1, std::max(2, 2 * left / shares));
  Json takes = Json::List({});
  for (const Json& take : packet["takes"]) takes.Add(take);
  takes.Add(Json::Of({{"id", role}, {"goldNum", num}}));
  return packet.Set("takes", takes);
}

// Times are in seconds, and sender -1 is the event itself.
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
  // No timer runs: whoever asks for packets brings them up to the present moment first, and the
  // result is stored before it is returned.
  Json state = game.host.state.Shared("packets");
  int next = std::max(1, state["next"].Int());
  int64_t hour = state["hour"].Long(), sent = state["sent"].Long();
  std::vector<Json> list;
  for (const Json& packet : state["list"]) {
    // Each share falls due 90 seconds after the one before: a packet opened at 1000 with no takes
    // loses one after 1090 and the next after 1180. After a long pause the loop catches up; a
    // player's own take moves the next one back, too.
    Json changed = packet;
    // Others need a while.
    while (SharesLeft(changed) > 0 &&
           now > changed["stime"].Long() + Reaction * static_cast<int64_t>(changed["takes"].Size() + 1))
      changed =
          Take(changed, Neighbours()[static_cast<size_t>(Random::Range(0, static_cast<int>(Neighbours().size())))].id);
    list.push_back(changed);
  }
  // Hours are counted from the epoch, and only the present one gets its packet; hours in which
  // nobody asked are not made up.
  if (hour != now / Hour) {
    hour = now / Hour;
    list.push_back(NewPacket(next++, -1, 200, 10, now + 30, "每个整点都有红包"));
  }
  // 5 at the very first, later the comparison's 1 or 0; so even after a day's silence one
  // neighbour sends one.
  const int more = sent == 0 ? AtFirst : now - sent > OfANeighbour;
  if (more > 0) sent = now;
  for (int i = 0; i < more; ++i) {
    const auto& person = Neighbours()[static_cast<size_t>(Random::Range(0, static_cast<int>(Neighbours().size())))];
    // They open 20 seconds apart: the first five after 20, 40, 60, 80 and 100.
    list.push_back(NewPacket(next++, person.id, 50, 5, now + 20 * (i + 1),
                             Wishes[Random::Range(0, static_cast<int>(std::size(Wishes)))]));
  }
  while (list.size() > MostPackets) list.erase(list.begin());
  // Only the newest 24 are left here. An id that dropped out is answered as expired.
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
  // Of equal shares the first one taken wins, since only a larger one replaces it.
  int best = 0, role = 0;
  for (const Json& take : packet["takes"])
    if (take["goldNum"].Int() > best) best = take["goldNum"].Int(), role = take["id"].Int();
  return NameOf(game, role);
}

const Answer packets(NewYear, 8, [](Game& game, Link& link, const Json&) {
  Json list = Json::List({});
  const Json state = Packets(game);
  const auto& all = state["list"].Items();
  // New packets are added at the end, so going backwards shows the newest first.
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
  // "2,5" with one more sent becomes "3,5"; a missing second number is 0.
  record.otherparam = Format("{},{}", ToInt(fields[0]) + sent, (fields.size() > 1 ? ToInt(fields[1]) : 0) + got);
}

const NewDay noPackets([](Purse& purse, int) {
  // Read first, so that the progress and the history in hasdraw outlive the new day.
  EventRecord record = EventRecord::Of(purse.player, CommonActivityData::NyearQHB_ID);
  record.otherparam = "0,0";
  record.Put(purse, CommonActivityData::NyearQHB_ID);
});

const Answer sendPacket(NewYear, 9, [](Game& game, Link& link, const Json& request) {
  constexpr int LeastShare = 10;
  constexpr int64_t OpensAfter = 30;
  constexpr size_t LongestWish = 20;
  game.Ask(*link.player);
  if (!IsNewYear(link)) return;
  const RedPacketRules rules = RedPacketRules::Now();
  const int need = request["rnum"].Int(), copies = request["copies"].Int();
  // A share must come to at least 10 on average: a total of 200 allows up to 20 copies.
  if (need < 1 || need > rules.most || copies < rules.fewest || copies > need * rules.worth / LeastShare)
    return link.Refuse("红包的数量不对");
  const int value = need * rules.worth;
  Purse purse(game, *link.player);
  EventRecord record = EventRecord::Of(purse.player, CommonActivityData::NyearQHB_ID);
  if (ToInt(Split(record.otherparam, ",")[0]) >= rules.perDay) return link.Refuse("已经达到今日发送数量最大值");
  // If the first payment succeeds but the diamonds fall short, the refusal drops the purse, and
  // the first comes back with it.
  if (!purse.Pay(rules.item, need) || !purse.Pay(Diamonds, value)) return link.Refuse("红纸或钻石不足");
  CountPackets(record, 1, 0);
  record.Put(purse, CommonActivityData::NyearQHB_ID);
  purse.Keep();
  // Asked for only now, when the price is saved: if Keep throws, no packet is made. The id comes
  // from this fresh state, whose next may have risen for neighbours just now.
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
  if (!IsNewYear(link)) return;
  const int role = link.player->id, id = request["bagId"].Int();
  // The list is copied with this one packet changed, and grabbed stays null if the id isn't in it.
  // The copy is stored only at the end, so a refusal on the way takes no share.
  Json state = Packets(game), list = Json::List({}), grabbed;
  int got = 0;
  for (const Json& packet : state["list"]) {
    if (packet["id"].Int() != id) {
      list.Add(packet);
      continue;
    }
    if (Took(packet, role)) return link.Refuse("你已经抢过这个红包了");
    if (Now() / 1000 < packet["stime"].Long()) return link.Refuse("还没开抢哦，注意看倒计时");
    // A packet without shares stays as it is and leaves got at 0, which is still answered with
    // succ 1.
    grabbed = SharesLeft(packet) > 0 ? Take(packet, role) : packet;
    // Take adds at the end, so the last entry is his.
    if (Took(grabbed, role)) got = grabbed["takes"].Items().back()["goldNum"].Int();
    list.Add(grabbed);
  }
  if (grabbed.IsNull()) return link.Refuse("红包已经过期了");
  // The event's own packets, with sender -1, neither count towards the daily limit nor are stopped
  // by it.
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
    // The new entry is the first, so at most 29 old ones follow it, and the oldest fall off.
    size_t count = 1;
    for (const std::string_view entry : Split(record.hasdraw, ";"))
      if (!entry.empty() && count++ < Longest) history += ";" + std::string(entry);
    record.hasdraw = history;
    record.Put(purse, CommonActivityData::NyearQHB_ID);
    purse.Keep();
    // Stored after Keep: if that throws, the share stays in the packet.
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
      // A taker whom PersonOf doesn't find is left out, so the list can be shorter than the takes.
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
