/*
 * Merges server messages into the guild and its member list. A message may carry the full list or
 * only changes: members are matched by id, then updated, added or removed.
 */
#include "data/Guild.h"

#include "data/Take.h"

void GuildMember::RefreshData(const Json& data) {
  Take(data, "id", ID);
  Take(data, "name", Name);
  Take(data, "job", Job);
  Take(data, "level", Level);
  Take(data, "deed", Deed);
  Take(data, "deedWeek", DeedWeek);
  Take(data, "online", Online);
  Take(data, "lt", LastLoginTime);
  Take(data, "fs", FS);
}

void Guild::RefreshData(const Json& data) {
  Take(data, "id", ID);
  Take(data, "rank", Rank);
  Take(data, "level", Grade);
  Take(data, "exp", GradeExp);
  Take(data, "bangzhu", Leader);
  Take(data, "icon", Icon);
  Take(data, "name", Name);
  Take(data, "auto", AuditMethod);
  Take(data, "bulletin", Desc);
  Take(data, "cnt", NowNumber);
  Take(data, "maxcnt", MaxNumber);
  Take(data, "applytip", Applytip);
  Take(data, "deedNum", DeedNum);
  Take(data, "ctime", Ctime);
  const Json::Array members = ListUnder(data, "member");
  const auto isListed = [&](const GuildMember& member) {
    return std::ranges::count(members, member.ID, [](const Json& one) { return one["id"].Int(); }) > 0;
  };
  // A full list holding 5 and 7 drops member 9; without the mark, 9 would stay. This runs before
  // the merge, so the loop sees only members that are still named.
  if (data["all"].Int() == 1)  // who isn't named has left
    std::erase_if(GuildMemberList, [&](const GuildMember& member) { return !isListed(member); });
  for (const Json& entry : members) {
    const int id = entry["id"].Int();
    if (!id) {
      LogWarning("Guild: a member without id");
      continue;
    }
    // Searched anew for each entry, because erasing or adding members invalidates earlier
    // iterators.
    const auto found = std::ranges::find(GuildMemberList, id, &GuildMember::ID);
    if (entry["delete"].Int() == 1) {
      if (found != GuildMemberList.end()) GuildMemberList.erase(found);
    } else if (found != GuildMemberList.end()) {
      found->RefreshData(entry);
    } else {
      // A new member starts from the defaults, so keys its entry lacks stay 0 or empty.
      GuildMemberList.emplace_back().RefreshData(entry);
    }
  }
}
