// What members do for their guild, and how they see each other come and go.
#include "data/GameCache.h"
#include "data/GuildRows.h"
#include "host/Game.h"
#include "host/GuildBook.h"
#include "host/Link.h"
#include "host/Neighbours.h"
#include "host/Purse.h"
#include "host/Subject.h"

namespace host {

namespace {

using Member = Guild::Member;
using enum Guild::Post;
constexpr int Ranking = 16, Changed = GuildBook::Changed;
constexpr int Diamonds = 2, Contribution = 999999;

// Sorting touches only this request's copy, which isn't kept, so the stored order stays. Guilds
// with equal deeds keep their stored order among themselves.
const Answer ranking(Ranking, 3, [](Game& game, Link& link, const Json&) {
  GuildBook book(game);
  std::ranges::stable_sort(book.guilds, std::greater(), &Guild::deed);
  Json list = Json::List({});
  for (const Guild& guild : book.guilds) list.Add(book.Card(guild));
  link.Reply(Json::Of({{"succ", 1}, {"list", list}}));
});

// What members do for it: fights and gifts. It grows with that.
void Contribute(GuildBook& book, Guild& guild, int role, int deed) {
  // The role must be a member of this guild; callers get the guild by looking for that same role.
  Member& member = *guild.Find(role);
  member.deed += deed;
  member.deedWeek += deed;
  member.seen = Now();
  guild.deed += deed;
  guild.exp += deed;
  // One contribution can raise several levels, and what is left over carries on: if a level needs
  // 1000, then 950 and 100 more leave 50 on the next. At the last level of the table the loop
  // stops and experience just adds up.
  for (const GuildLevel* row = GameCache::GuildLevelS.Find(guild.level);
       row && guild.exp >= row->LevelUpExp && GameCache::GuildLevelS.Find(guild.level + 1);
       row = GameCache::GuildLevelS.Find(guild.level)) {
    guild.exp -= row->LevelUpExp;
    ++guild.level;
  }
  book.Keep();
}

const Answer donate("GuildOffer", [](Game& game, Link& link, const Json& request) {
  // ForOne is indexed by currency, so three units cost 6000 gold or 60 diamonds, and either way
  // earn 30 deeds.
  constexpr int Gold = 1, ForOne[] = {0, 2000, 20}, Deed = 10;
  const int currency = request["tp"].Int(), units = request["num"].Int();
  GuildBook book(game);
  Guild* const guild = book.For(link, Plain);
  if (!guild) return;
  // This has to come before the price is looked up, as it keeps the index within ForOne.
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
  GuildBook book(purse.game);
  const int role = purse.player.id;
  Guild* const guild = book.Of(role);
  if (!guild) return;
  purse.Give(Contribution, Deed);
  // The bonuses go by the level before this fight; a level gained in Contribute below counts from
  // the next one. A first entry of 1.5 gives 300 experience and 180 gold.
  const GuildLevel* const row = GameCache::GuildLevelS.Find(guild->level);
  if (row && !row->Exp_addList.empty()) purse.Experience(static_cast<int>(Experience * row->Exp_addList[0]));
  if (row && !row->Money_addList.empty()) purse.Give(1, static_cast<int>(Gold * row->Money_addList[0]));
  // One guild mate in another seat is enough, and more of them don't count the fight again.
  if (const Room* const room = purse.game.rooms.Of(role))
    if (std::ranges::any_of(room->seats,
                            [&](const Seat& seat) { return seat.gid != role && guild->Find(RoleInSeat(seat.gid)); }))
      CountTeam(purse, TeamCounter::Fights);
  Contribute(book, *guild, role, Deed);
});

// A leader who stays away for long loses the lead to the first deputy who comes.
void TakeOver(GuildBook& book, Guild& guild, Member& deputy) {
  // In milliseconds, like Now() and seen.
  constexpr int64_t Patience = 14 * 86400 * int64_t{1000};
  Member* const leader = guild.Find(guild.LeaderId());
  // The first deputy to pass turns the old leader into a plain member, so the next deputy finds a
  // leader already, one just seen at his own login.
  if (!leader || deputy.job != Deputy || Now() - leader->seen < Patience) return;
  leader->job = Plain;
  deputy.job = Leader;
  guild.Note(Guild::TakenOver, book.NameOf(leader->id), book.NameOf(deputy.id));
}

const AtLogin hello([](Game& game, Link& link) {
  GuildBook book(game);
  Guild* const guild = book.Of(link.player->id);
  if (!guild) return link.Push(Changed, Json::Of({{"id", 0}}));  // he may have been expelled meanwhile
  Member& own = *guild->Find(link.player->id);
  own.seen = Now();
  // Made-up guilds keep their leader however long he is away.
  if (!guild->IsMadeUp()) TakeOver(book, *guild, own);
  book.Keep();
  link.Push(Changed, book.Whole(*guild));
});

// The others see who is there.
const Presence seen([](Game& game, int role) {
  GuildBook book(game);
  Guild* const guild = book.Of(role);
  if (!guild) return;
  Member& member = *guild->Find(role);
  member.seen = Now();
  // The row is made after seen is set, so "lt" is this very moment.
  const Json row = book.Row(member);
  const Json news = Json::Of({{"id", role}, {"online", row["online"]}, {"lt", row["lt"]}});
  // The others get only the fields that changed, not the whole guild.
  for (const Member& other : guild->members)
    if (other.id != role) game.Push(other.id, Changed, Json::Of({{"member", Json::List({news})}}));
  book.Keep();
});

}  // namespace

}  // namespace host
