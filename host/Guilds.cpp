#include "host/Guilds.h"

#include "core/GameCache.h"
#include "core/TimeAction.h"
#include "data/GuildRows.h"
#include "engine/base/fields.h"
#include "engine/base/text.h"
#include "host/Camp.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Neighbours.h"
#include "host/Purse.h"
#include "host/Subject.h"
#include "host/Written.h"

namespace host {

namespace {

constexpr int Guilds = 61, Changed = 63, Ranking = 16;
constexpr int Leader = 1, Deputy = 2, Plain = 4;                              // posts
enum Event { Joined = 41, Left, Expelled, Promoted, HandedOver, TakenOver };  // of the log
enum TeamCounter { Founded = 0, Entered = 1, Fights = 3, Applied = 4 };       // places in the counter "team"
constexpr int PriceOfOne = 98, Diamonds = 2, Contribution = 999999;
constexpr int FirstOfPlayers = 101;
constexpr size_t LongestName = 8, LongestBulletin = 60, MostEvents = 40, MostApplicants = 30;

struct Member {
  int id = 0, job = Plain, deed = 0, deedWeek = 0;
  int64_t seen = 0;  // milliseconds
  FIELDS(id, job, deed, deedWeek, seen)
};

struct Guild {
  int id = 0, level = 1, exp = 0, deed = 0;
  int isOpen = 0;  // 1: who applies is in
  int crowd = 0;   // members of made-up ones whom nobody knows by name
  std::string name, bulletin;
  int64_t since = 0;
  std::vector<Member> members;
  std::vector<int> applicants;
  std::vector<std::string> log;
  FIELDS(id, level, exp, deed, isOpen, crowd, name, bulletin, since, members, applicants, log)

  Member* Find(int role) {
    const auto found = std::ranges::find(members, role, &Member::id);
    return found == members.end() ? nullptr : &*found;
  }
  int Count() const { return static_cast<int>(members.size()) + crowd; }
  int Most() const {
    const GuildLevel* const row = GameCache::GuildLevelS.Find(level);
    return row ? row->MaxNum : 25;
  }
  bool IsMadeUp() const { return id < FirstOfPlayers; }
  int LeaderId() const {
    const auto found = std::ranges::find(members, Leader, &Member::job);
    return found == members.end() ? 0 : found->id;
  }
  void Note(Event event, const std::string& who, const std::string& other = {}) {
    log.insert(log.begin(), Format("{};{};{}{}", TimeText(Now() / 1000), static_cast<int>(event), who,
                                   other.empty() ? "" : ";" + other));
    if (log.size() > MostEvents) log.pop_back();
  }
};

struct MadeUp {
  const char *name, *bulletin;
  int level, exp, deed, isOpen, crowd;
};
constexpr MadeUp MadeUpGuilds[] = {
    {"深海舰队", "每天晚上八点一起上线，目标是排行榜第一！", 6, 9800, 5210, 0, 0},
    {"彩虹小队", "轻松玩，不催人。谁来都欢迎！", 2, 900, 640, 1, 0},
    {"章鱼烧俱乐部", "打完一局吃一口章鱼烧。", 4, 6100, 2380, 0, 0},
    {"墨海传说", "招收能守住中间的队员。", 8, 21000, 9120, 0, 0},
    {"午夜灯塔", "夜猫子集合。", 3, 2400, 1460, 0, 0},
    {"满员小屋", "我们已经坐满啦，谢谢大家！", 1, 420, 300, 0, 22},
};

// Counted from a Monday.
int ThisWeek() {
  constexpr int FirstMonday = 4;  // the fifth day of 1970
  const auto today = std::chrono::floor<std::chrono::days>(TimeAction::DeviceTime()).time_since_epoch();
  return static_cast<int>(today.count() - FirstMonday) / 7;
}

// All of them, as long as one request needs them. What isn't kept never happened.
struct Book {
  Game& game;
  int next = FirstOfPlayers;
  int week = 0;  // of the members' deeds
  std::vector<Guild> guilds;

  explicit Book(Game& game) : game(game) {
    const Json& kept = game.host.state.Shared("guilds");
    if (kept.IsNull()) {
      MakeUp();
    } else {
      next = kept["next"].Int();
      week = kept["week"].Int();
      Read(kept["guilds"], guilds);
    }
    const int now = ThisWeek();
    if (std::exchange(week, now) == now) return;
    for (Guild& guild : guilds)
      for (Member& member : guild.members) member.deedWeek = 0;
  }
  void MakeUp() {
    for (const MadeUp& row : MadeUpGuilds) {
      Guild& guild = guilds.emplace_back();
      guild.id = static_cast<int>(guilds.size());
      guild.name = IsEverybodyLong() ? LongGuild : row.name, guild.bulletin = row.bulletin;
      guild.level = row.level, guild.exp = row.exp, guild.deed = row.deed;
      guild.isOpen = row.isOpen, guild.crowd = row.crowd;
      guild.since = Now() / 1000 - 86400 * 90;
      for (const Person& person : Neighbours())
        if (person.guild == guild.id)
          guild.members.push_back(
              {person.id, guild.members.empty() ? Leader : Plain, person.level * 40, person.level * 3, Now()});
    }
  }
  void Keep() {
    game.host.state.Share("guilds", Json::Of({{"next", next}, {"week", week}, {"guilds", Write(guilds)}}));
  }

  Guild* Find(int id) {
    const auto found = std::ranges::find(guilds, id, &Guild::id);
    return found == guilds.end() ? nullptr : &*found;
  }
  Guild* Of(int role) {
    const auto found = std::ranges::find_if(guilds, [role](Guild& guild) { return guild.Find(role) != nullptr; });
    return found == guilds.end() ? nullptr : &*found;
  }
  int RankOf(const Guild& guild) const {
    return 1 +
           static_cast<int>(std::ranges::count_if(guilds, [&](const Guild& other) { return other.deed > guild.deed; }));
  }

  std::string NameOf(int role) const {
    const auto person = PersonOf(game, role);
    return person ? person->name : "";
  }
  // As lists show it to somebody, who may have applied.
  Json Card(const Guild& guild, int reader = 0) const {
    return Json::Of({{"id", guild.id},
                     {"applied", std::ranges::count(guild.applicants, reader) > 0 ? 1 : 0},
                     {"name", guild.name},
                     {"icon", ""},
                     {"level", guild.level},
                     {"exp", guild.exp},
                     {"bangzhu", NameOf(guild.LeaderId())},
                     {"cnt", guild.Count()},
                     {"maxcnt", guild.Most()},
                     {"rank", RankOf(guild)},
                     {"auto", guild.isOpen},
                     {"bulletin", guild.bulletin},
                     {"deedNum", guild.deed},
                     {"ctime", TimeText(guild.since)}});
  }
  Json Row(const Member& member) const {
    const Person person = PersonOf(game, member.id).value_or(Person());
    return Json::Of({{"id", member.id},
                     {"name", person.name},
                     {"job", member.job},
                     {"level", person.level},
                     {"deed", member.deed},
                     {"deedWeek", member.deedWeek},
                     {"online", person.online ? 1 : 0},
                     {"lt", member.seen},
                     {"fs", 0}});
  }
  Json Whole(const Guild& guild) const {
    Json whole = Card(guild), rows = Json::List({});
    for (const Member& member : guild.members) rows.Add(Row(member));
    whole.Set("applytip", guild.applicants.size() > 0 ? 1 : 0);
    whole.Set("member", rows);
    return whole;
  }
  void Tell(const Guild& guild, const Json& push) const {
    for (const Member& member : guild.members) game.Push(member.id, Changed, push);
  }
  void TellAll(const Guild& guild) const { Tell(guild, Whole(guild)); }
  // Their dots: whether anybody still applies.
  void TellApplicants(const Guild& guild) const {
    for (const Member& member : guild.members)
      if (member.job <= Deputy)
        game.Push(member.id, Changed, Json::Of({{"applytip", guild.applicants.empty() ? 0 : 1}}));
  }
  // Who has found a guild applies nowhere any more.
  void WithdrawApplications(int role) {
    for (Guild& guild : guilds)
      if (std::erase(guild.applicants, role)) TellApplicants(guild);
  }
};

void CountTeam(Purse& purse, TeamCounter which) { purse.Count("team", Format("#{}", static_cast<int>(which))); }

void Enter(Book& book, Guild& guild, int role, int job) {
  book.WithdrawApplications(role);
  guild.members.push_back({role, job, 0, 0, Now()});
  guild.Note(Joined, book.NameOf(role));
  Purse purse(book.game, *book.game.host.state.ById(role));
  CountTeam(purse, Entered);
  book.Keep();
  purse.Keep();
  book.TellAll(guild);
}

void Go(Book& book, Guild& guild, int role) {
  std::erase_if(guild.members, [role](const Member& member) { return member.id == role; });
  book.Keep();
  book.game.Push(role, Changed, Json::Of({{"id", 0}}));
  book.Tell(guild,
            Json::Of({{"cnt", guild.Count()}, {"member", Json::List({Json::Of({{"id", role}, {"delete", 1}})})}}));
}

// The player's guild, when his post allows what he asks for; else he is told why not.
Guild* Allowed(Book& book, Link& link, int lowestPost) {
  Guild* const guild = book.Of(link.player->id);
  if (!guild)
    link.Refuse("你还没有加入战队");
  else if (guild->Find(link.player->id)->job > lowestPost)
    link.Refuse("你的职位不能这样做");
  else
    return guild;
  return nullptr;
}

const Answer all(Guilds, 1, [](Game& game, Link& link, const Json&) {
  const Book book(game);
  Json list = Json::List({});
  for (const Guild& guild : book.guilds) list.Add(book.Card(guild, link.player->id));
  link.Reply(Json::Of({{"succ", 1}, {"guildlist", list}}));
});

const Answer search(Guilds, 2, [](Game& game, Link& link, const Json& request) {
  const Book book(game);
  const std::string name = Lower(request["nm"].String());
  Json list = Json::List({});
  for (const Guild& guild : book.guilds)
    if (Contains(Lower(guild.name), name) || std::to_string(guild.id) == name)
      list.Add(book.Card(guild, link.player->id));
  link.Reply(Json::Of({{"succ", 1}, {"guildlist", list}}));
});

const Answer apply(Guilds, 3, [](Game& game, Link& link, const Json& request) {
  Book book(game);
  const int role = link.player->id;
  Guild* const guild = book.Find(request["gid"].Int());
  if (!guild) return link.Refuse("这个战队已经不在了");
  if (book.Of(role)) return link.Refuse("你已经有战队了");
  if (guild->Count() >= guild->Most()) return link.Refuse("战队人数已满");
  Purse purse(game, *link.player);
  CountTeam(purse, Applied);
  purse.Keep();
  if (guild->isOpen) {
    link.Done();
    return Enter(book, *guild, role, Plain);
  }
  if (std::ranges::count(guild->applicants, role) == 0) guild->applicants.push_back(role);
  if (guild->applicants.size() > MostApplicants) guild->applicants.erase(guild->applicants.begin());
  book.Keep();
  link.Done();
  book.TellApplicants(*guild);
  if (!guild->IsMadeUp()) return;
  game.host.After(5, [&game, role, id = guild->id] {  // its leader reads it
    Book later(game);
    Guild& asked = *later.Find(id);
    if (std::ranges::count(asked.applicants, role) && !later.Of(role)) Enter(later, asked, role, Plain);
  });
});

const Answer create(Guilds, 6, [](Game& game, Link& link, const Json& request) {
  const std::string name = WrittenName(request["nm"], LongestName).value_or("");
  const std::string bulletin = Written(request["bulletin"], LongestBulletin).value_or("");
  if (name.empty()) return link.Refuse("战队名称要1到8个字");
  if (bulletin.empty()) return link.Refuse("战队口号要1到60个字");
  Book book(game);
  if (book.Of(link.player->id)) return link.Refuse("你已经有战队了");
  if (std::ranges::find(book.guilds, name, &Guild::name) != book.guilds.end()) return link.Refuse("战队名称已被使用");
  Purse purse(game, *link.player);
  if (!purse.Pay(Diamonds, PriceOfOne)) return link.Refuse("钻石不足");
  CountTeam(purse, Founded);
  CountTeam(purse, Entered);
  book.WithdrawApplications(link.player->id);
  Guild& guild = book.guilds.emplace_back();
  guild.id = book.next++;
  guild.name = name, guild.bulletin = bulletin;
  guild.isOpen = request["auto"].Int() == 1;
  guild.since = Now() / 1000;
  guild.members.push_back({link.player->id, Leader, 0, 0, Now()});
  guild.Note(Joined, book.NameOf(link.player->id));
  purse.Keep();
  book.Keep();
  link.Done();
  book.TellAll(guild);
});

const Answer bulletin(Guilds, 7, [](Game& game, Link& link, const Json& request) {
  Book book(game);
  Guild* const guild = Allowed(book, link, Deputy);
  if (!guild) return;
  const std::string text = Written(request["bulletin"], LongestBulletin).value_or("");
  if (text.empty()) return link.Refuse("公告要1到60个字");
  guild->bulletin = text;
  book.Keep();
  link.Done();
  book.Tell(*guild, Json::Of({{"bulletin", text}}));
});

const Answer mode(Guilds, 8, [](Game& game, Link& link, const Json& request) {
  Book book(game);
  Guild* const guild = Allowed(book, link, Deputy);
  if (!guild) return;
  guild->isOpen = request["auto"].Int() == 1;
  book.Keep();
  link.Done();
  book.Tell(*guild, Json::Of({{"auto", guild->isOpen}}));
});

void Decide(Game& game, Link& link, const Json& request, bool accepts) {
  Book book(game);
  Guild* const guild = Allowed(book, link, Deputy);
  if (!guild) return;
  const int role = request["rid"].Int();
  if (std::ranges::count(guild->applicants, role) == 0) return link.Refuse("这条申请已经失效");
  if (accepts && guild->Count() >= guild->Most()) return link.Refuse("战队人数已满");
  std::erase(guild->applicants, role);
  if (accepts && book.Of(role)) {
    book.Keep();
    return link.Refuse("对方已经加入了别的战队");
  }
  link.Done();
  if (accepts) return Enter(book, *guild, role, Plain);
  book.Keep();
  book.TellApplicants(*guild);
}
const Answer accept(Guilds, 9, [](Game& game, Link& link, const Json& request) { Decide(game, link, request, true); }),
    refuse(Guilds, 10, [](Game& game, Link& link, const Json& request) { Decide(game, link, request, false); });

// Whom a post may act on: whoever stands below it, and never itself.
Member* Target(Guild& guild, Link& link, const Json& request) {
  Member* const member = guild.Find(request["rid"].Int());
  if (member && member->job > guild.Find(link.player->id)->job) return member;
  link.Refuse("你的职位不能这样做");
  return nullptr;
}

const Answer post(Guilds, 11, [](Game& game, Link& link, const Json& request) {
  Book book(game);
  Guild* const guild = Allowed(book, link, Deputy);
  Member* const member = guild ? Target(*guild, link, request) : nullptr;
  const int job = request["grade"].Int();
  if (!member) return;
  const GuildLevel* const row = GameCache::GuildLevelS.Find(guild->level);
  const auto deputies = std::ranges::count(guild->members, Deputy, &Member::job);
  if (job <= guild->Find(link.player->id)->job || job > Plain) return link.Refuse("你的职位不能这样做");
  if (job == Deputy && row && deputies >= ToInt(row->Vicecaptain)) return link.Refuse("副队长的名额已满");
  member->job = job;
  if (job == Deputy) guild->Note(Promoted, book.NameOf(member->id));
  book.Keep();
  link.Done();
  book.Tell(*guild, Json::Of({{"member", Json::List({Json::Of({{"id", member->id}, {"job", job}})})}}));
});

const Answer handOver(Guilds, 12, [](Game& game, Link& link, const Json& request) {
  Book book(game);
  Guild* const guild = Allowed(book, link, Leader);
  Member* const member = guild ? Target(*guild, link, request) : nullptr;
  if (!member) return;
  guild->Find(link.player->id)->job = Plain;
  member->job = Leader;
  guild->Note(HandedOver, book.NameOf(link.player->id), book.NameOf(member->id));
  book.Keep();
  link.Done();
  book.TellAll(*guild);
});

const Answer expel(Guilds, 13, [](Game& game, Link& link, const Json& request) {
  Book book(game);
  Guild* const guild = Allowed(book, link, Deputy);
  const Member* const member = guild ? Target(*guild, link, request) : nullptr;
  if (!member) return;
  guild->Note(Expelled, book.NameOf(member->id), book.NameOf(link.player->id));
  link.Done();
  Go(book, *guild, member->id);
});

const Answer dismiss(Guilds, 14, [](Game& game, Link& link, const Json&) {
  Book book(game);
  const Guild* const guild = Allowed(book, link, Leader);
  if (!guild) return;
  if (guild->Count() > 1) return link.Refuse("战队里还有别的队员");
  std::erase_if(book.guilds, [id = guild->id](const Guild& one) { return one.id == id; });
  book.Keep();
  link.Done();
  link.Push(Changed, Json::Of({{"id", 0}}));
});

const Answer leave(Guilds, 15, [](Game& game, Link& link, const Json&) {
  Book book(game);
  Guild* const guild = Allowed(book, link, Plain);
  if (!guild) return;
  if (guild->Find(link.player->id)->job == Leader) return link.Refuse("请先转让队长");
  guild->Note(Left, book.NameOf(link.player->id));
  link.Done();
  Go(book, *guild, link.player->id);
});

const Answer applicants(Guilds, 16, [](Game& game, Link& link, const Json&) {
  Book book(game);
  const Guild* const guild = Allowed(book, link, Deputy);
  if (!guild) return;
  Json list = Json::List({});
  for (const int role : guild->applicants) list.Add(Json::Of({{"id", role}, {"name", book.NameOf(role)}}));
  link.Reply(Json::Of({{"succ", 1}, {"applylist", list}}));
});

const Answer events(Guilds, 17, [](Game& game, Link& link, const Json&) {
  Book book(game);
  const Guild* const guild = Allowed(book, link, Plain);
  if (!guild) return;
  Json list = Json::List({});
  for (const std::string& event : guild->log) list.Add(Json::Of({{"info", event}}));
  link.Reply(Json::Of({{"succ", 1}, {"loglist", list}}));
});

// No push here: the window would ask again, for ever.
const Answer online(Guilds, 19, [](Game& game, Link& link, const Json&) {
  Book book(game);
  const Guild* const guild = Allowed(book, link, Plain);
  if (!guild) return;
  Json list = Json::List({});
  for (const Member& member : guild->members)
    if (Json row = book.Row(member); row["online"].Int()) list.Add(std::move(row));
  link.Reply(Json::Of({{"succ", 1}, {"onlinelist", list}}));
});

// Whom one can invite to a fight.
const Answer toInvite(Guilds, 21, [](Game& game, Link& link, const Json&) {
  Json list = Json::List({});
  for (const int role : MembersOf(game, link.player->id))
    if (const auto person = PersonOf(game, role); person && person->online && role != link.player->id)
      list.Add(Json::Of({{"id", role},
                         {"info", person->Info()},
                         {"equip", person->equips},
                         {"fs", 0},
                         {"camp", CampOf(game, role)}}));
  link.Reply(Json::Of({{"succ", 1}, {"list", list}}));
});

const Answer ranking(Ranking, 3, [](Game& game, Link& link, const Json&) {
  Book book(game);
  std::ranges::stable_sort(book.guilds, std::greater(), &Guild::deed);
  Json list = Json::List({});
  for (const Guild& guild : book.guilds) list.Add(book.Card(guild));
  link.Reply(Json::Of({{"succ", 1}, {"list", list}}));
});

// What members do for it: fights and gifts. It grows with that.
void Contribute(Book& book, Guild& guild, int role, int deed) {
  Member& member = *guild.Find(role);
  member.deed += deed;
  member.deedWeek += deed;
  member.seen = Now();
  guild.deed += deed;
  guild.exp += deed;
  for (const GuildLevel* row = GameCache::GuildLevelS.Find(guild.level);
       row && guild.exp >= row->LevelUpExp && GameCache::GuildLevelS.Find(guild.level + 1);
       row = GameCache::GuildLevelS.Find(guild.level)) {
    guild.exp -= row->LevelUpExp;
    ++guild.level;
  }
  book.Keep();
}

const Answer donate("GuildOffer", [](Game& game, Link& link, const Json& request) {
  constexpr int Gold = 1, ForOne[] = {0, 2000, 20}, Deed = 10;
  const int currency = request["tp"].Int(), units = request["num"].Int();
  Book book(game);
  Guild* const guild = Allowed(book, link, Plain);
  if (!guild) return;
  if ((currency != Gold && currency != Diamonds) || units < 1 || units > 3) return link.Refuse("捐献失败");
  Purse purse(game, *link.player);
  if (!purse.Pay(currency, units * ForOne[currency])) return link.Refuse(currency == Gold ? "金币不足" : "钻石不足");
  purse.Give(Contribution, units * Deed);
  purse.Keep(Purse::Shown);
  Contribute(book, *guild, link.player->id, units * Deed);
  link.Done();
  book.TellAll(*guild);
});

const AfterFight fought([](Purse& purse, const FightReport& report) {
  constexpr int Deed = 10, Gold = 120, Experience = 200;
  Book book(purse.game);
  const int role = purse.player.id;
  Guild* const guild = book.Of(role);
  if (!guild) return;
  purse.Give(Contribution, Deed);
  const GuildLevel* const row = GameCache::GuildLevelS.Find(guild->level);
  if (row && !row->Exp_addList.empty()) purse.Experience(static_cast<int>(Experience * row->Exp_addList[0]));
  if (row && !row->Money_addList.empty()) purse.Give(1, static_cast<int>(Gold * row->Money_addList[0]));
  if (const Room* const room = purse.game.rooms.Of(role))
    if (std::ranges::any_of(room->seats,
                            [&](const Seat& seat) { return seat.gid != role && guild->Find(RoleInSeat(seat.gid)); }))
      CountTeam(purse, Fights);
  Contribute(book, *guild, role, Deed);
});

// A leader who stays away for long loses the lead to the first deputy who comes.
void TakeOver(Book& book, Guild& guild, Member& deputy) {
  constexpr int64_t Patience = 14 * 86400 * int64_t{1000};
  Member* const leader = guild.Find(guild.LeaderId());
  if (!leader || deputy.job != Deputy || Now() - leader->seen < Patience) return;
  leader->job = Plain;
  deputy.job = Leader;
  guild.Note(TakenOver, book.NameOf(leader->id), book.NameOf(deputy.id));
}

const AtLogin hello([](Game& game, Link& link) {
  Book book(game);
  Guild* const guild = book.Of(link.player->id);
  if (!guild) return link.Push(Changed, Json::Of({{"id", 0}}));  // he may have been expelled meanwhile
  Member& own = *guild->Find(link.player->id);
  own.seen = Now();
  if (!guild->IsMadeUp()) TakeOver(book, *guild, own);
  book.Keep();
  link.Push(Changed, book.Whole(*guild));
});

// The others see who is there.
const Presence seen([](Game& game, int role) {
  Book book(game);
  Guild* const guild = book.Of(role);
  if (!guild) return;
  Member& member = *guild->Find(role);
  member.seen = Now();
  const Json row = book.Row(member);
  const Json news = Json::Of({{"id", role}, {"online", row["online"]}, {"lt", row["lt"]}});
  for (const Member& other : guild->members)
    if (other.id != role) game.Push(other.id, Changed, Json::Of({{"member", Json::List({news})}}));
  book.Keep();
});

}  // namespace

std::vector<int> MembersOf(Game& game, int role) {
  Book book(game);
  std::vector<int> members;
  if (const Guild* const guild = book.Of(role))
    for (const Member& member : guild->members) members.push_back(member.id);
  return members;
}

}  // namespace host
