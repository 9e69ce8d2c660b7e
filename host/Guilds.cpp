/*
 * Answers what players ask of guilds: finding, founding, joining, running and leaving them. A
 * handler opens its own GuildBook, checks the player's post with For where one is needed, changes
 * the copy, keeps it, and then pushes the news to the members. Since changes live in that copy
 * until Keep, a refusal before it leaves the guild records as they were. Enter and Go are the
 * shared ways in and out, and both keep the book themselves. MembersOf serves callers elsewhere
 * who need only the ids.
 */
#include "host/Guilds.h"

#include "data/GameCache.h"
#include "data/GuildRows.h"
#include "engine/base/text.h"
#include "host/Camp.h"
#include "host/Game.h"
#include "host/GuildBook.h"
#include "host/Link.h"
#include "host/Neighbours.h"
#include "host/Purse.h"
#include "host/Subject.h"
#include "host/Written.h"

namespace host {

namespace {

constexpr int Guilds = 61, Changed = GuildBook::Changed;
constexpr int PriceOfOne = 98, Diamonds = 2;
constexpr size_t LongestName = 8, LongestBulletin = 60, MostApplicants = 30;
using Member = Guild::Member;
using enum Guild::Post;
using enum Guild::Event;

// Callers must have checked that there is room and that he has no guild yet. He is added before
// TellAll, so he gets the whole guild along with the others.
void Enter(GuildBook& book, Guild& guild, int role, int job) {
  book.WithdrawApplications(role);
  guild.members.push_back({role, job, 0, 0, Now()});
  guild.Note(Joined, book.NameOf(role));
  // The purse is looked up by role and not taken from a link, because whoever enters may have been
  // accepted by somebody else.
  Purse purse(book.game, *book.game.host.state.ById(role));
  CountTeam(purse, TeamCounter::Entered);
  book.Keep();
  purse.Keep();
  book.TellAll(guild);
}

// The role is taken by value, which matters: expel passes the id out of the very member that is
// erased here. He is erased before the others are told, so the count is already the new one, and
// he himself gets only the id 0 that means no guild.
void Go(GuildBook& book, Guild& guild, int role) {
  std::erase_if(guild.members, [role](const Member& member) { return member.id == role; });
  book.Keep();
  book.game.Push(role, Changed, Json::Of({{"id", 0}}));
  book.Tell(guild,
            Json::Of({{"cnt", guild.Count()}, {"member", Json::List({Json::Of({{"id", role}, {"delete", 1}})})}}));
}

const Answer all(Guilds, 1, [](Game& game, Link& link, const Json&) {
  const GuildBook book(game);
  Json list = Json::List({});
  for (const Guild& guild : book.guilds) list.Add(book.Card(guild, link.player->id));
  link.Reply(Json::Of({{"succ", 1}, {"guildlist", list}}));
});

const Answer search(Guilds, 2, [](Game& game, Link& link, const Json& request) {
  const GuildBook book(game);
  const std::string name = Lower(request["nm"].String());
  Json list = Json::List({});
  for (const Guild& guild : book.guilds)
    if (Contains(Lower(guild.name), name) || std::to_string(guild.id) == name)
      list.Add(book.Card(guild, link.player->id));
  link.Reply(Json::Of({{"succ", 1}, {"guildlist", list}}));
});

const Answer apply(Guilds, 3, [](Game& game, Link& link, const Json& request) {
  GuildBook book(game);
  const int role = link.player->id;
  Guild* const guild = book.Find(request["gid"].Int());
  if (!guild) return link.Refuse("这个战队已经不在了");
  if (book.Of(role)) return link.Refuse("你已经有战队了");
  // Count includes the crowd of made-up guilds, so one can be full with few members listed.
  if (guild->Count() >= guild->Most()) return link.Refuse("战队人数已满");
  Purse purse(game, *link.player);
  CountTeam(purse, TeamCounter::Applied);
  purse.Keep();
  // An open guild never puts him on the list: he is in at once, and Enter does the keeping.
  if (guild->isOpen) {
    link.Done();
    return Enter(book, *guild, role, Plain);
  }
  if (std::ranges::count(guild->applicants, role) == 0) guild->applicants.push_back(role);
  // The 31st applicant pushes out the one who has waited longest. Applying twice neither adds an
  // entry nor moves the first.
  if (guild->applicants.size() > MostApplicants) guild->applicants.erase(guild->applicants.begin());
  book.Keep();
  link.Done();
  book.TellApplicants(*guild);
  if (!guild->IsMadeUp()) return;
  // By then this book is gone, so the id is captured and not the pointer, and a fresh book is
  // opened. He enters only if his application still stands and he has found no other guild in
  // those five seconds.
  game.host.After(5, [&game, role, id = guild->id] {  // its leader reads it
    GuildBook later(game);
    Guild& asked = *later.Find(id);
    if (std::ranges::count(asked.applicants, role) && !later.Of(role)) Enter(later, asked, role, Plain);
  });
});

const Answer create(Guilds, 6, [](Game& game, Link& link, const Json& request) {
  // Text that WrittenName or Written doesn't accept becomes empty here, so a single test below
  // covers both missing and unfit input.
  const std::string name = WrittenName(request["nm"], LongestName).value_or("");
  const std::string bulletin = Written(request["bulletin"], LongestBulletin).value_or("");
  if (name.empty()) return link.Refuse("战队名称要1到8个字");
  if (bulletin.empty()) return link.Refuse("战队口号要1到60个字");
  GuildBook book(game);
  if (book.Of(link.player->id)) return link.Refuse("你已经有战队了");
  // Names must differ exactly; upper and lower case count as different here, unlike in the search.
  if (std::ranges::find(book.guilds, name, &Guild::name) != book.guilds.end()) return link.Refuse("战队名称已被使用");
  Purse purse(game, *link.player);
  // Paying is the last thing that can fail, so no diamonds are gone when a request is refused.
  if (!purse.Pay(Diamonds, PriceOfOne)) return link.Refuse("钻石不足");
  CountTeam(purse, TeamCounter::Founded);
  CountTeam(purse, TeamCounter::Entered);
  book.WithdrawApplications(link.player->id);
  Guild& guild = book.guilds.emplace_back();
  // The number only ever goes up, from 101, so the id of a dismissed guild isn't given out again.
  guild.id = book.next++;
  guild.name = name, guild.bulletin = bulletin;
  guild.isOpen = request["auto"].Int() == 1;
  // In seconds, as TimeText wants it, while a member's seen is in milliseconds.
  guild.since = Now() / 1000;
  guild.members.push_back({link.player->id, Leader, 0, 0, Now()});
  guild.Note(Joined, book.NameOf(link.player->id));
  purse.Keep();
  book.Keep();
  link.Done();
  book.TellAll(guild);
});

const Answer bulletin(Guilds, 7, [](Game& game, Link& link, const Json& request) {
  GuildBook book(game);
  Guild* const guild = book.For(link, Deputy);
  if (!guild) return;
  const std::string text = Written(request["bulletin"], LongestBulletin).value_or("");
  if (text.empty()) return link.Refuse("公告要1到60个字");
  guild->bulletin = text;
  book.Keep();
  link.Done();
  book.Tell(*guild, Json::Of({{"bulletin", text}}));
});

const Answer mode(Guilds, 8, [](Game& game, Link& link, const Json& request) {
  GuildBook book(game);
  Guild* const guild = book.For(link, Deputy);
  if (!guild) return;
  // Any value but 1 closes the guild. Opening it doesn't let in those who already wait; they still
  // need a decision.
  guild->isOpen = request["auto"].Int() == 1;
  book.Keep();
  link.Done();
  book.Tell(*guild, Json::Of({{"auto", guild->isOpen}}));
});

void Decide(Game& game, Link& link, const Json& request, bool accepts) {
  GuildBook book(game);
  Guild* const guild = book.For(link, Deputy);
  if (!guild) return;
  const int role = request["rid"].Int();
  if (std::ranges::count(guild->applicants, role) == 0) return link.Refuse("这条申请已经失效");
  // When the guild is full the application stays, so it can be accepted once somebody has left.
  if (accepts && guild->Count() >= guild->Most()) return link.Refuse("战队人数已满");
  std::erase(guild->applicants, role);
  if (accepts && book.Of(role)) {
    // He is in another guild by now, so the stale application is removed for good although the
    // answer is a refusal.
    book.Keep();
    return link.Refuse("对方已经加入了别的战队");
  }
  link.Done();
  // Enter keeps the book and sends the whole guild, "applytip" included. Turning somebody down has
  // to do both for itself.
  if (accepts) return Enter(book, *guild, role, Plain);
  book.Keep();
  book.TellApplicants(*guild);
}
const Answer accept(Guilds, 9, [](Game& game, Link& link, const Json& request) { Decide(game, link, request, true); }),
    refuse(Guilds, 10, [](Game& game, Link& link, const Json& request) { Decide(game, link, request, false); });

// Whom a post may act on: whoever stands below it, and never itself.
Member* Target(Guild& guild, Link& link, const Json& request) {
  Member* const member = guild.Find(request["rid"].Int());
  // The number must be strictly greater: a deputy (2) may act on a plain member (4), but not on
  // another deputy, the leader or himself. An unknown id gets the same refusal, and callers just
  // return on nullptr.
  if (member && member->job > guild.Find(link.player->id)->job) return member;
  link.Refuse("你的职位不能这样做");
  return nullptr;
}

const Answer post(Guilds, 11, [](Game& game, Link& link, const Json& request) {
  GuildBook book(game);
  Guild* const guild = book.For(link, Deputy);
  Member* const member = guild ? Target(*guild, link, request) : nullptr;
  const int job = request["grade"].Int();
  if (!member) return;
  const GuildLevel* const row = GameCache::GuildLevelS.Find(guild->level);
  const auto deputies = std::ranges::count(guild->members, Deputy, &Member::job);
  // Nobody can give a post equal to his own or higher. A deputy therefore can't name deputies, and
  // a leader can't make a second leader here; that is what handing over is for.
  if (job <= guild->Find(link.player->id)->job || job > Plain) return link.Refuse("你的职位不能这样做");
  // The limit comes from the guild's level: if it allows two, the third is refused. Without a row
  // for the level there is no limit.
  if (job == Deputy && row && deputies >= ToInt(row->Vicecaptain)) return link.Refuse("副队长的名额已满");
  member->job = job;
  // Only a rise to deputy goes into the log, not a step down.
  if (job == Deputy) guild->Note(Promoted, book.NameOf(member->id));
  book.Keep();
  link.Done();
  book.Tell(*guild, Json::Of({{"member", Json::List({Json::Of({{"id", member->id}, {"job", job}})})}}));
});

const Answer handOver(Guilds, 12, [](Game& game, Link& link, const Json& request) {
  GuildBook book(game);
  Guild* const guild = book.For(link, Leader);
  Member* const member = guild ? Target(*guild, link, request) : nullptr;
  if (!member) return;
  // Both posts change before Keep, so the records never show two leaders or none. The old leader
  // becomes a plain member, not a deputy.
  guild->Find(link.player->id)->job = Plain;
  member->job = Leader;
  guild->Note(HandedOver, book.NameOf(link.player->id), book.NameOf(member->id));
  book.Keep();
  link.Done();
  book.TellAll(*guild);
});

const Answer expel(Guilds, 13, [](Game& game, Link& link, const Json& request) {
  GuildBook book(game);
  Guild* const guild = book.For(link, Deputy);
  const Member* const member = guild ? Target(*guild, link, request) : nullptr;
  if (!member) return;
  // The log entry must come first, since Go erases the member this pointer leads to. Go also keeps
  // the book, log entry included.
  guild->Note(Expelled, book.NameOf(member->id), book.NameOf(link.player->id));
  link.Done();
  Go(book, *guild, member->id);
});

const Answer dismiss(Guilds, 14, [](Game& game, Link& link, const Json&) {
  GuildBook book(game);
  const Guild* const guild = book.For(link, Leader);
  if (!guild) return;
  // The leader must be the only one left, and a crowd counts as members too.
  if (guild->Count() > 1) return link.Refuse("战队里还有别的队员");
  // The id is copied into the lambda because erasing moves guilds about under the pointer.
  // Applications to this guild vanish with it.
  std::erase_if(book.guilds, [id = guild->id](const Guild& one) { return one.id == id; });
  book.Keep();
  link.Done();
  link.Push(Changed, Json::Of({{"id", 0}}));
});

const Answer leave(Guilds, 15, [](Game& game, Link& link, const Json&) {
  GuildBook book(game);
  Guild* const guild = book.For(link, Plain);
  if (!guild) return;
  // This holds even for a leader who is alone; his way out is to dismiss the guild.
  if (guild->Find(link.player->id)->job == Leader) return link.Refuse("请先转让队长");
  guild->Note(Left, book.NameOf(link.player->id));
  link.Done();
  Go(book, *guild, link.player->id);
});

const Answer applicants(Guilds, 16, [](Game& game, Link& link, const Json&) {
  GuildBook book(game);
  const Guild* const guild = book.For(link, Deputy);
  if (!guild) return;
  Json list = Json::List({});
  // Whoever has waited longest comes first, as new applicants are added at the end.
  for (const int role : guild->applicants) list.Add(Json::Of({{"id", role}, {"name", book.NameOf(role)}}));
  link.Reply(Json::Of({{"succ", 1}, {"applylist", list}}));
});

const Answer events(Guilds, 17, [](Game& game, Link& link, const Json&) {
  GuildBook book(game);
  const Guild* const guild = book.For(link, Plain);
  if (!guild) return;
  Json list = Json::List({});
  // Newest first, the order in which Note keeps them.
  for (const std::string& event : guild->log) list.Add(Json::Of({{"info", event}}));
  link.Reply(Json::Of({{"succ", 1}, {"loglist", list}}));
});

// No push here: the window would ask again, for ever.
const Answer online(Guilds, 19, [](Game& game, Link& link, const Json&) {
  GuildBook book(game);
  const Guild* const guild = book.For(link, Plain);
  if (!guild) return;
  Json list = Json::List({});
  for (const Member& member : guild->members)
    if (Json row = book.Row(member); row["online"].Int()) list.Add(std::move(row));
  link.Reply(Json::Of({{"succ", 1}, {"onlinelist", list}}));
});

// Whom one can invite to a fight.
const Answer toInvite(Guilds, 21, [](Game& game, Link& link, const Json&) {
  Json list = Json::List({});
  // Without a guild there are no members, so he gets an empty list and not a refusal.
  for (const int role : MembersOf(game, link.player->id))
    if (const auto person = PersonOf(game, role); person && person->online && role != link.player->id)
      list.Add(Json::Of({{"id", role},
                         {"info", person->Info()},
                         {"equip", person->equips},
                         {"fs", 0},
                         {"camp", CampOf(game, role)}}));
  link.Reply(Json::Of({{"succ", 1}, {"list", list}}));
});

}  // namespace

// Opens a book of its own, so it sees only what has been kept. The ids are copied out, as the book
// ends with the call.
std::vector<int> MembersOf(Game& game, int role) {
  GuildBook book(game);
  std::vector<int> members;
  if (const Guild* const guild = book.Of(role))
    for (const Member& member : guild->members) members.push_back(member.id);
  return members;
}

}  // namespace host
