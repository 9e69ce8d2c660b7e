/*
 * Reads the guilds out of the host's shared state into a book, finds guilds and members in it, and
 * turns them into the JSON that clients get. On the first run there is nothing to read, so the
 * made-up guilds are written into the book instead. Everything a caller changes stays in that one
 * copy until Keep writes the whole book back. The Tell methods push to members through the game
 * and neither need nor cause a Keep.
 */
#include "host/GuildBook.h"

#include "core/TimeAction.h"
#include "data/GameCache.h"
#include "data/GuildRows.h"
#include "engine/base/text.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Neighbours.h"
#include "host/Purse.h"

namespace host {

namespace {

struct MadeUp {
  const char *name, *bulletin;
  int level, exp, deed, isOpen, crowd;
};
// The order of rows matters: MakeUp numbers them from 1, and a neighbour's guild field refers to
// that number.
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
  // Days 4 to 10 give week 0 and day 11 gives week 1, so the number changes on Mondays.
  return static_cast<int>(today.count() - FirstMonday) / 7;
}

}  // namespace

// The pointer leads into members, so adding or erasing a member makes it invalid.
Guild::Member* Guild::Find(int role) {
  const auto found = std::ranges::find(members, role, &Guild::Member::id);
  return found == members.end() ? nullptr : &*found;
}

int Guild::Most() const {
  // A level without a row in the table still gets a limit, 25.
  const GuildLevel* const row = GameCache::GuildLevelS.Find(level);
  return row ? row->MaxNum : 25;
}

int Guild::LeaderId() const {
  const auto found = std::ranges::find(members, Guild::Leader, &Guild::Member::job);
  return found == members.end() ? 0 : found->id;
}

void Guild::Note(Event event, const std::string& who, const std::string& other) {
  constexpr size_t MostEvents = 40;
  // The newest entry stands first, so the one dropped beyond 40 is the oldest. An entry reads
  // "time;event;who", with ";other" only where there is a second name.
  log.insert(log.begin(), Format("{};{};{}{}", TimeText(Now() / 1000), static_cast<int>(event), who,
                                 other.empty() ? "" : ";" + other));
  if (log.size() > MostEvents) log.pop_back();
}

// The book

GuildBook::GuildBook(Game& game) : game(game) {
  const Json& kept = game.host.state.Shared("guilds");
  if (kept.IsNull()) {
    MakeUp();
  } else {
    next = kept["next"].Int();
    week = kept["week"].Int();
    Read(kept["guilds"], guilds);
  }
  const int now = ThisWeek();
  // The new week is stored even when nothing else happens. If this book is never kept, the old
  // week stays in the state and the next book clears the deeds again, with the same result.
  if (std::exchange(week, now) == now) return;
  for (Guild& guild : guilds)
    for (Guild::Member& member : guild.members) member.deedWeek = 0;
}

void GuildBook::MakeUp() {
  for (const MadeUp& row : MadeUpGuilds) {
    Guild& guild = guilds.emplace_back();
    // The size after adding gives ids from 1, all below FirstOfPlayers, which is what IsMadeUp
    // goes by.
    guild.id = static_cast<int>(guilds.size());
    guild.name = IsEverybodyLong() ? LongGuild : row.name, guild.bulletin = row.bulletin;
    guild.level = row.level, guild.exp = row.exp, guild.deed = row.deed;
    guild.isOpen = row.isOpen, guild.crowd = row.crowd;
    guild.since = Now() / 1000 - 86400 * 90;
    // The first neighbour found for a guild leads it and the rest are plain members. One of level
    // 10 starts with 400 deeds.
    for (const Person& person : Neighbours())
      if (person.guild == guild.id)
        guild.members.push_back({person.id, guild.members.empty() ? Guild::Leader : Guild::Plain, person.level * 40,
                                 person.level * 3, Now()});
  }
}

void GuildBook::Keep() {
  // This overwrites the whole record, so of two books open at once the one kept last wins. Finish
  // with one before opening another.
  game.host.state.Share("guilds", Json::Of({{"next", next}, {"week", week}, {"guilds", Write(guilds)}}));
}

// Adding or erasing a guild makes this pointer invalid, as it leads into the vector itself.
Guild* GuildBook::Find(int id) {
  const auto found = std::ranges::find(guilds, id, &Guild::id);
  return found == guilds.end() ? nullptr : &*found;
}

Guild* GuildBook::Of(int role) {
  const auto found = std::ranges::find_if(guilds, [role](Guild& guild) { return guild.Find(role) != nullptr; });
  return found == guilds.end() ? nullptr : &*found;
}

Guild* GuildBook::For(Link& link, int lowestPost) {
  Guild* const guild = Of(link.player->id);
  if (!guild)
    link.Refuse("你还没有加入战队");
  else if (guild->Find(link.player->id)->job > lowestPost)
    link.Refuse("你的职位不能这样做");
  else
    return guild;
  return nullptr;
}

int GuildBook::RankOf(const Guild& guild) const {
  // Only guilds with strictly more deeds count, so equals share a rank: 500, 300 and 300 give 1, 2
  // and 2.
  return 1 +
         static_cast<int>(std::ranges::count_if(guilds, [&](const Guild& other) { return other.deed > guild.deed; }));
}

std::string GuildBook::NameOf(int role) const {
  const auto person = PersonOf(game, role);
  return person ? person->name : "";
}

// What clients are told

Json GuildBook::Card(const Guild& guild, int reader) const {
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

Json GuildBook::Row(const Guild::Member& member) const {
  // A member nobody can be found for still gets a row, with his id and an empty Person's values.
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

Json GuildBook::Whole(const Guild& guild) const {
  Json whole = Card(guild), rows = Json::List({});
  for (const Guild::Member& member : guild.members) rows.Add(Row(member));
  whole.Set("applytip", guild.applicants.size() > 0 ? 1 : 0);
  whole.Set("member", rows);
  whole.Set("all", 1);
  return whole;
}

void GuildBook::Tell(const Guild& guild, const Json& push) const {
  for (const Guild::Member& member : guild.members) game.Push(member.id, Changed, push);
}

void GuildBook::TellApplicants(const Guild& guild) const {
  for (const Guild::Member& member : guild.members)
    if (member.job <= Guild::Deputy)
      game.Push(member.id, Changed, Json::Of({{"applytip", guild.applicants.empty() ? 0 : 1}}));
}

void GuildBook::WithdrawApplications(int role) {
  // Only guilds he had applied to are told. The caller has to call Keep.
  for (Guild& guild : guilds)
    if (std::erase(guild.applicants, role)) TellApplicants(guild);
}

// The counter's place is written as text, so Applied becomes "#4".
void CountTeam(Purse& purse, TeamCounter which) { purse.Count("team", Format("#{}", static_cast<int>(which))); }

}  // namespace host
