/*
 * Keeps the teams that gather in a lobby, and turns one that looks for a match into a room with a
 * running fight. Requests come in through Handle, which sorts them by their tp number, changes the
 * Team and pushes the news to its members. Members with negative numbers are neighbours, whom
 * timers move instead of requests. Timers carry a team's id and look the team up again, since it
 * may be gone or changed by then. A role sits in one team at most, so he leaves the old one before
 * he enters another.
 */
#include "host/Teams.h"

#include "data/GameCache.h"
#include "data/Item.h"
#include "data/MapRows.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "host/Camp.h"
#include "host/Friends.h"
#include "host/Game.h"
#include "host/Guilds.h"
#include "host/Link.h"
#include "host/Neighbours.h"
#include "host/Royale.h"
#include "host/Subject.h"
#include "host/Written.h"

namespace host {

namespace {

// The client sends these numbers as tp. Entries without a number count on from the one before, so
// KickOut is 15 and EditTeam 16, and a new entry in between would shift those after it.
enum TeamOperation {
  CreateTeam = 1,
  JoinTeam,
  LeaveTeam,
  StartMatching,
  StopMatching,
  GetReady,
  InviteSomebody,
  JoinAny = 14,
  KickOut,
  EditTeam,
  Check = 18
};
enum TeamNews { Came = 1, Joined, Left, Anew = 8, Vanished = 11 };
constexpr int TeamPush = 30, PlacePush = 66, ChatPush = 24, FriendPush = 54, Gesture = 11;
constexpr int Matching = 5, Several = 2, RankStyle = 6, AnyStyle = 11;
constexpr size_t Seats = 4;
// Opponents may come while people of another team are still in their hall; battle royales have more teams.
constexpr double SecondsToMatch = 4, SecondsToMeet = 8, SecondsToGather = 4;

Json One(const Json& entry) { return Json::List({entry}); }

const Answer answer(29, [](Game& game, Link& link, const Json& request) { game.teams.Handle(link, request); });

// Where somebody walks, for the others of his team.
const Answer places(65, [](Game& game, Link& link, const Json& request) {
  Team* const team = game.teams.Of(link.player->id);
  const std::string place = request["xyz"].String();
  // A place is three parts with commas between them. It is passed on to the others as it came,
  // hence the limit on its length.
  if (!team || place.size() > 40 || Split(place, ",").size() != 3) return;
  // Kept as well as told: Join sends it to those who come later, and FreePlace keeps neighbours
  // away from it.
  team->places[link.player->id] = place;
  game.teams.Tell(*team, PlacePush, Json::Of({{"tp", 1}, {"id", link.player->id}, {"xyz", place}}), link.player->id);
});

// "90001:role,role": he begins, the other one is of his team.
const Answer gestures(23, Gesture, [](Game& game, Link& link, const Json& request) {
  const std::string text = request["msg"].String();
  Team* const team = game.teams.Of(link.player->id);
  const std::vector<std::string_view> parts = Split(text, ":");
  // The number before the colon is an item, and he must own it to make the gesture.
  if (!team || parts.size() != 2 || !link.player->items.contains(ToInt(parts[0]))) return;
  const std::vector<std::string_view> players = Split(parts[1], ",");
  if (players.size() > 2 || ToInt(players[0]) != link.player->id) return;
  for (const std::string_view player : players)
    if (!std::ranges::count(team->members, ToInt(player))) return;
  constexpr int64_t Longest = 8000;
  // Stroll looks at this time and lets a neighbour stand still until the gesture is over.
  for (const std::string_view player : players) team->busy[ToInt(player)] = Now() + Longest;
  game.teams.Tell(*team, ChatPush, Json::Of({{"tp", Gesture}, {"mg", text}}));
});

// The one who invited gets the same news, tp 2 with a name, that Invite sends when a neighbour has
// no time.
const Answer refusals(53, 8, [](Game& game, Link& link, const Json& request) {
  link.Done();
  game.Push(request["inviteid"].Int(), FriendPush, Json::Of({{"tp", 2}, {"name", link.player->info["name"]}}));
});

}  // namespace

bool Team::IsRanked() const { return mode == RankStyle; }

// Gives null for somebody without a team. The pointer holds while other teams come and go, as map
// entries don't move, but not beyond a Leave that dissolves this team.
Team* Teams::Of(int role) {
  for (auto& [id, team] : teams)
    if (std::ranges::count(team.members, role)) return &team;
  return nullptr;
}

void Teams::Tell(const Team& team, int command, const Json& push, int butNot) {
  for (const int member : team.members)
    if (member != butNot) game.Push(member, command, push);
}

Json Teams::MemberText(const Team& team, int member) const {
  // The position among the members, counted from 1, is the seat that the client shows, so it
  // shifts when somebody before him leaves.
  const auto seat = std::ranges::find(team.members, member) - team.members.begin();
  return game.rooms.SeatText({member, static_cast<int>(seat) + 1, team.ready.contains(member)});
}

Json Teams::Text(const Team& team, int tp) const {
  Json users = Json::List({});
  for (const int member : team.members) users.Add(MemberText(team, member));
  return Json::Of({{"tp", tp},
                   {"ttp", team.kind},
                   {"tid", team.id},
                   {"state", team.state},
                   {"tm", team.mode},
                   {"toid", team.owner},
                   {"roomName", team.name},
                   {"isPw", team.password},
                   {"mstate", 0},
                   {"users", users}});
}

static Json GoneNews(int role) { return Json::Of({{"tp", Left}, {"users", One(Json::Of({{"gid", role}}))}}); }

void Teams::TellWhole(Link& link) {
  const Team* const team = Of(link.player->id);
  link.Push(TeamPush, team ? Text(*team, Anew) : GoneNews(link.player->id));
}

void Teams::Handle(Link& link, const Json& request) {
  const int role = link.player->id, tp = request["tp"].Int();
  if (tp == CreateTeam) return Create(link, request);
  if (tp == JoinTeam) return Join(link, request["tid"].Int(), request["pw"].String());
  if (tp == JoinAny) return FastJoin(link);
  Team* const team = Of(role);
  // Stands before the check for a team, and may hand on null: whoever sits in a room can invite
  // without one.
  if (tp == InviteSomebody) return Invite(link, team, request["iid"].Int());
  if (!team) {
    // His client may still show a team of an earlier run.
    TellWhole(link);
    return tp == LeaveTeam ? link.Done() : link.Refuse("您不在队伍中");
  }
  const bool isOwner = team->owner == role;
  switch (tp) {
    case LeaveTeam:
      link.Done();
      return Leave(role);
    case StartMatching:
      return Start(link, *team);
    case StopMatching:
      if (!isOwner) return link.Refuse("您不是队长");
      team->state = 0;
      link.Done();
      return Tell(*team, TeamPush, Json::Of({{"state", 0}}));
    case GetReady:
      // The owner can't take back his readiness. Start asks for everybody's, and it is he who
      // starts.
      if (request["ir"].Int() == 1 || isOwner)
        team->ready.insert(role);
      else
        team->ready.erase(role);
      link.Done();
      return Tell(*team, TeamPush, Json::Of({{"users", One(MemberText(*team, role))}}));
    case KickOut:
      if (!isOwner || !std::ranges::count(team->members, request["koid"].Int())) return link.Refuse("您不是队长");
      link.Done();
      // Goes the same way as leaving of one's own will, so the one who is put out hears of it too.
      return Leave(request["koid"].Int());
    case EditTeam:
      return Edit(link, *team, request);
    case Check:
      link.Done();
      return link.Push(TeamPush, Json::Of({{"state", team->state}, {"mstate", 0}}));
    default:
      return link.Done();
  }
}

// Into a team and out of it

void Teams::Create(Link& link, const Json& request) {
  const int role = link.player->id;
  // Must come before the new team is entered, or Of could find him in two teams. His old team
  // hears that he went, he himself doesn't.
  Leave(role, Moves);
  const int id = next++;
  const Team& made = teams[id] = {.id = id,
                                  .owner = role,
                                  .mode = request["model"].Int(AnyStyle),
                                  .kind = request["ttp"].Int(Several),
                                  .members = {role},
                                  .ready = {role},
                                  .name = link.player->info["name"].String()};
  link.Done();
  link.Push(TeamPush, Text(made, Came));
  // Two chances for a neighbour to come, after 4 and after 10 seconds. NeighbourComes decides then
  // whether the team still has room and wants one.
  if (made.kind == Several)
    for (const double seconds : {4, 10}) game.host.After(seconds, [this, id] { NeighbourComes(id); });
}

// Needs at least one role in people, and the first must be one whom the host's state knows, as the
// team takes his name.
void Teams::Unite(const std::vector<int>& people, int mode) {
  for (const int role : people) Leave(role, Moves);
  const int id = next++, owner = people[0];
  const Team& made = teams[id] = {.id = id,
                                  .owner = owner,
                                  .mode = mode,
                                  .members = people,
                                  .ready = {people.begin(), people.end()},
                                  .name = game.host.state.ById(owner)->info["name"].String()};
  Tell(made, TeamPush, Text(made, Anew));
}

void Teams::Join(Link& link, int id, const std::string& password) {
  const int role = link.player->id;
  const auto found = teams.find(id);
  if (found == teams.end()) return link.Refuse("队伍不存在");
  Team& team = found->second;
  // Joining one's own team again is no mistake: he gets the whole picture once more, and the
  // others hear nothing.
  if (std::ranges::count(team.members, role)) {
    link.Done();
    return link.Push(TeamPush, Text(team, Anew));
  }
  if (team.state == Matching) return link.Refuse("队伍正在匹配");
  if (AreFoes(CampOf(game, team.owner), CampOf(game, role))) return link.Refuse("对方属于对立阵营，活动期间无法组队");
  // Invitations to teams are kept under the negative id, so one to team 7 is looked up as -7 and
  // can't be taken for one to room 7.
  if (team.password != password && !IsInvited(role, -id)) return link.Refuse("密码错误");
  // Neighbours make room for people.
  const auto neighbour = std::ranges::find_if(team.members, [](int member) { return member < 0; });
  // A neighbour is never the last person in a team, so this Leave doesn't dissolve it and the
  // reference stays good.
  if (team.members.size() >= Seats && neighbour != team.members.end()) Leave(*neighbour);
  if (team.members.size() >= Seats || team.kind != Several) return link.Refuse("队伍已满");
  // Only after all refusals, so that whoever is turned away keeps the team he has.
  Leave(role, Moves);
  team.members.push_back(role);
  link.Done();
  link.Push(TeamPush, Text(team, Anew));
  Tell(team, TeamPush, Json::Of({{"tp", Joined}, {"users", One(MemberText(team, role))}}), role);
  constexpr double ToLoad = 2;
  // The newcomer's client gets two seconds before it hears where the others stand. By then the
  // team may be gone, so it is looked up by its id.
  game.host.After(ToLoad, [this, id, role] {
    if (const auto there = teams.find(id); there != teams.end())
      for (const auto& [member, place] : there->second.places)
        if (member != role) game.Push(role, PlacePush, Json::Of({{"tp", 1}, {"id", member}, {"xyz", place}}));
  });
}

void Teams::FastJoin(Link& link) {
  const Team* const own = Of(link.player->id);
  for (const auto& [id, team] : teams) {
    // Only people count, because Join sends a neighbour away when the seats are full. One person
    // with three neighbours counts as 1 and can still be joined.
    const auto people = std::ranges::count_if(team.members, [](int member) { return member > 0; });
    if (&team != own && team.kind == Several && team.state == 0 && team.password.empty() &&
        people < static_cast<int>(Seats) && !AreFoes(CampOf(game, team.owner), CampOf(game, link.player->id)))
      return Join(link, id, "");
  }
  link.Refuse("现在没有可以加入的队伍");
}

// Tells first and removes afterwards, because Tell goes by the list of members and he has to be on
// it to hear that he left. With Moves and Vanishes he is passed over. Afterwards a pointer to the
// team may be dead.
void Teams::Leave(int role, Way way) {
  Team* const team = Of(role);
  if (!team) return;
  const Json vanished = Json::Of({{"tp", Vanished}, {"gid", role}});
  Tell(*team, TeamPush, way == Vanishes ? vanished : GoneNews(role), way == Leaves ? 0 : role);
  std::erase(team->members, role);
  team->ready.erase(role);
  team->places.erase(role);
  const auto person = std::ranges::find_if(team->members, [](int member) { return member > 0; });
  // Neighbours alone don't keep a team: with the last person it is dissolved, and their strolls
  // end at the next timer.
  if (person == team->members.end()) {
    teams.erase(team->id);
  } else if (team->owner == role) {
    // The person who has been there longest follows as owner. He is made ready at once, since an
    // owner counts as ready in GetReady too.
    team->owner = *person;
    team->ready.insert(*person);
    Tell(*team, TeamPush, Json::Of({{"toid", *person}, {"users", One(MemberText(*team, *person))}}));
  }
}

void Teams::Edit(Link& link, Team& team, const Json& request) {
  if (team.owner != link.player->id) return link.Refuse("您不是队长");
  // Without a model in the request the present mode stays.
  team.mode = request["model"].Int(team.mode);
  // A name brings its password along, and without one there is none.
  if (request.Has("roomName")) {
    constexpr size_t Longest = 20;
    const auto name = Written(request["roomName"], Longest), password = Written(request["pw"], Longest);
    if (!name || name->empty() || !password) return link.Refuse("名字长度不合适");
    team.name = *name;
    team.password = *password;
  }
  link.Done();
  Tell(team, TeamPush, Json::Of({{"tm", team.mode}, {"roomName", team.name}, {"isPw", team.password}}));
}

// Invitations: to the room in which he sits, or else to his team

void Teams::Invite(Link& link, Team* team, int guest) {
  constexpr int Custom = 1, Match = 2, Rank = 3, Royale = 7, Brawl = 8;
  const int host = link.player->id;
  Room* const room = game.rooms.Of(host);
  if (!room && !team) return link.Refuse("您不在队伍中");
  // One number tells both kinds of place apart: above zero a room, below zero a team. Team 12
  // becomes -12.
  const int place = room ? room->number : -team->id;
  const bool olderTeam = room && room->match == Room::Match::Team;
  const int kind = olderTeam                   ? Match
                   : room                      ? room->Places() == 6 ? Brawl : Custom
                   : team->IsRanked()          ? Rank
                   : team->mode == RoyaleStyle ? Royale
                                               : Match;
  const auto person = PersonOf(game, guest);
  if (!person || !person->online) return link.Refuse("对方不在线");
  // Has to be the last check, as MayAsk counts the invitation when it allows it. Neighbours are
  // asked without any limit.
  if (!person->IsNeighbour() && !MayAsk(host, guest)) return link.Refuse("对方刚收到别的邀请，过一会儿再试吧");
  link.Done();
  if (!person->IsNeighbour()) {
    // This is what IsInvited finds when the guest comes, and what spares him the password.
    invited.insert({guest, place});
    Json question = Json::Of({{"tp", 1},
                              {"roomType", kind},
                              {"inviteid", host},
                              {"grid", std::abs(place)},
                              {"userName", link.player->info["name"]}});
    if (olderTeam) question.Set("opr", 22);  // how one joins it
    return game.Push(guest, FriendPush, question);
  }
  // One in five neighbours has something else to do.
  constexpr double ToThink = 2;
  game.host.After(ToThink, [this, host, guest, place, name = person->name] {
    const int gid = SeatOfNeighbour(guest);
    // It hangs on his number, not on chance: 20 declines each time, 21 comes each time.
    if (guest % 5 == 0) return game.Push(host, FriendPush, Json::Of({{"tp", 2}, {"name", name}}));
    if (place > 0) return game.rooms.TakeSeat(place, gid);
    const auto found = teams.find(-place);
    // Two seconds have passed, so all is checked again: the team may be gone, matching or full,
    // and the neighbour may have joined somebody else.
    if (found == teams.end() || found->second.state || found->second.members.size() >= Seats || Of(gid)) return;
    found->second.members.push_back(gid);
    found->second.ready.insert(gid);
    Tell(found->second, TeamPush, Json::Of({{"tp", Joined}, {"users", One(MemberText(found->second, gid))}}));
    Stroll(-place, gid);
  });
}

// Friends and the own guild always may. Of all others together three are heard a minute.
bool Teams::MayAsk(int stranger, int guest) {
  constexpr int64_t Minute = 60000;
  constexpr size_t Most = 3;
  const Player* const player = game.host.state.ById(guest);
  const std::vector<int> guild = MembersOf(game, guest);
  if ((player && RelationOf(*player, stranger) == Relation::Friend) || std::ranges::count(guild, stranger)) return true;
  const int64_t now = Now();
  std::deque<int64_t>& times = asked[guest];
  // A window that slides with the time. With invitations at 0, 20 and 50 seconds one at 55 is
  // refused, but at 60 the first has run out and another is heard.
  std::erase_if(times, [now](int64_t time) { return now - time >= Minute; });
  if (times.size() >= Most) return false;
  // Refused invitations aren't noted, so trying again and again doesn't make the wait longer.
  times.push_back(now);
  return true;
}

// Neighbours

void Teams::NeighbourComes(int id) {
  // Leaves alone a team that is gone, matching, full or closed by a password: a neighbour comes
  // unasked only where anybody might.
  const auto found = teams.find(id);
  if (found == teams.end() || found->second.state || !found->second.password.empty() ||
      found->second.members.size() >= Seats)
    return;
  Team& team = found->second;
  std::vector<int> free;
  // Those are free who are online, sit in no team and don't belong to a camp hostile to the
  // owner's.
  for (const Person& person : Neighbours())
    if (person.online && !Of(SeatOfNeighbour(person.id)) && !AreFoes(CampOf(game, team.owner), CampOf(game, person.id)))
      free.push_back(SeatOfNeighbour(person.id));
  if (free.empty()) return;
  // Relies on Range leaving out its upper end, as the index must stay below the size.
  const int gid = free[static_cast<size_t>(Random::Range(0, static_cast<int>(free.size())))];
  team.members.push_back(gid);
  team.ready.insert(gid);
  Tell(team, TeamPush, Json::Of({{"tp", Joined}, {"users", One(MemberText(team, gid))}}));
  constexpr double ToLookAround = 2;
  game.host.After(ToLookAround, [this, id, gid] {
    const Team* const own = Of(gid);
    // He may have made room for a person meanwhile, or sit in another team by now; then he neither
    // waves nor begins to stroll.
    if (!own || own->id != id) return;
    constexpr int Wave = 90001;
    Tell(*own, ChatPush, Json::Of({{"tp", Gesture}, {"mg", Format("{}:{}", Wave, gid)}}));
    Stroll(id, gid);
  });
}

// For when something about a member has changed outside the team; somebody without a team is
// passed over silently.
void Teams::TellMember(int role) {
  if (const Team* const team = Of(role)) Tell(*team, TeamPush, Json::Of({{"users", One(MemberText(*team, role))}}));
}

// In the team's lobby; nobody stands in somebody else, where that can be helped.
static std::string FreePlace(const Team& team) {
  constexpr float Apart = 1.4f;
  std::string place;
  // Up to twelve tries. If each of them falls too near to somebody, the last one is taken all the
  // same, so there is always a place.
  for (int tries = 0; tries < 12; ++tries) {
    const float x = Random::Range(-6.0f, 6.0f), z = Random::Range(28.0f, 38.0f);
    place = Format("{:F2},0.35,{:F2}", x, z);
    if (std::ranges::none_of(team.places, [&](const auto& other) {
          const auto parts = Split(other.second, ",");
          // Only x and z count. With somebody at 0 and 30, a place at 1 and 31 is 1.41 away and
          // free, while 1 and 30.9 is 1.35 away and taken.
          return parts.size() == 3 && std::hypot(ToFloat(parts[0]) - x, ToFloat(parts[2]) - z) < Apart;
        }))
      break;
  }
  return place;
}

// From place to place in the team's lobby, for as long as he is there.
void Teams::Stroll(int id, int neighbour) {
  // Each walk sets the timer for the next, 3 to 6 seconds later. The chain ends by itself once the
  // neighbour is no longer in this team, so nobody has to stop it.
  game.host.After(Random::Range(3.0f, 6.0f), [this, id, neighbour] {
    Team* const team = Of(neighbour);
    if (!team || team->id != id) return;
    // During a gesture he only waits for the next turn. Who has never been in one gets the time 0
    // here and is free to go.
    if (Now() < team->busy[neighbour]) return Stroll(id, neighbour);
    // His own old place is still among the places, so he tries to get at least 1.4 away from it
    // too.
    const std::string place = FreePlace(*team);
    team->places[neighbour] = place;
    // While the team is matching he goes on walking, but nobody is told.
    if (!team->state) Tell(*team, PlacePush, Json::Of({{"tp", 1}, {"id", neighbour}, {"xyz", place}}));
    Stroll(id, neighbour);
  });
}

// Matches

void Teams::Start(Link& link, Team& team) {
  if (team.owner != link.player->id) return link.Refuse("您不是队长");
  // Who has gone doesn't keep the others waiting.
  for (const int member : std::vector(team.members))
    if (member > 0 && !game.host.LinkOf(member)) Leave(member, Vanishes);
  if (!std::ranges::all_of(team.members, [&](int member) { return team.ready.contains(member); }))
    return link.Refuse("有队员还没准备好，请所有人都准备好后再开始匹配");
  team.state = Matching;
  link.Done();
  Tell(team, TeamPush, Json::Of({{"state", Matching}}));
  // Another idle team with the same mode and kind, and a person online in it, might start soon.
  // Then it is worth waiting 8 seconds instead of 4; a battle royale waits 4 in either case.
  const bool mayMeet = std::ranges::any_of(teams, [&](const auto& entry) {
    const Team& other = entry.second;
    return &other != &team && other.state == 0 && other.mode == team.mode && other.kind == team.kind &&
           std::ranges::any_of(other.members, [this](int member) { return member > 0 && game.host.LinkOf(member); });
  });
  game.host.After(team.mode == RoyaleStyle ? SecondsToGather
                  : mayMeet                ? SecondsToMeet
                                           : SecondsToMatch,
                  [this, id = team.id] { MatchFound(id); });
}

// With it, all that look for the same now, as long as there is room.
std::vector<Team*> Teams::Others(Team& team) {
  // The asking team is always the first, and MatchFound counts on that for the left side. The
  // others follow by their ids, up to four teams in all.
  constexpr size_t Most = 4;
  std::vector<Team*> found{&team};
  for (auto& [id, other] : teams)
    if (&other != &team && found.size() < Most && other.state == Matching && other.mode == team.mode &&
        other.kind == team.kind)
      found.push_back(&other);
  return found;
}

// The team is the left side, and another one that looks for the same the right one. Robots take the free seats.
void Teams::MatchFound(int id) {
  constexpr int Matched = 2, Ranked = 3;
  const auto found = teams.find(id);
  // Nothing to do if the search was stopped, or if another team's search has already taken this
  // one along and set its state back.
  if (found == teams.end() || found->second.state != Matching) return;
  Team& team = found->second;
  if (team.mode == RoyaleStyle) return StartRoyale(game, Others(team));
  // Whoever has just begun learns the first kind before he meets the others.
  constexpr int Styles[] = {1, 2, 8}, Learnt = 3;  // level
  const Player* const owner = game.host.state.ById(team.owner);
  // Below level 3 only the first of the styles can be drawn, from level 3 on any of the three.
  // This matters only for a team that left the style open.
  const int kinds = owner && owner->info["level"].Int() < Learnt ? 1 : 3;
  const int style = team.mode == AnyStyle ? Styles[Random::Range(0, kinds)] : team.mode;
  const int map = AnyMap(style);
  // Without a map for the style there can be no fight, so the team goes back to its lobby and may
  // start again.
  if (!map) {
    team.state = 0;
    for (const int member : team.members) game.Push(member, TeamPush, Json::Of({{"state", 0}}));
    return;
  }
  Rooms& rooms = game.rooms;
  Room& room = rooms.Make({.owner = team.owner,
                           .style = style,
                           .map = map,
                           .kind = style == RankStyle ? Ranked : Matched,
                           .name = "匹配赛"});
  const bool brawl = room.Places() == 6;
  std::vector<Team*> sides = Others(team);
  sides.resize(std::min<size_t>(sides.size(), 2));
  // A brawl has six places: 4 and 3 people are too many, so the team plays without the other one.
  // If there was no other, back() is the team itself and the resize changes nothing.
  if (brawl && team.members.size() + sides.back()->members.size() > 6) sides.resize(1);
  int seat = 1;
  for (size_t side = 0; side < sides.size(); ++side) {
    // Odd seats are the left side and even ones the right: the first team gets 1, 3, 5, 7 and the
    // second 2, 4, 6, 8. In a brawl seats simply count on, so after three members the second team
    // begins at 4.
    if (!brawl) seat = static_cast<int>(side) + 1;
    for (const int member : sides[side]->members) {
      room.seats.push_back({member, seat, true});
      seat += brawl ? 1 : 2;
    }
    // Also ends the other team's search, so that its own timer finds nothing to do and doesn't
    // make a second room.
    sides[side]->state = 0;
  }
  while (room.FreeSeat()) Rooms::AddRobot(room);
  // Robots and people alike, before the fight starts, as nobody is asked again in this room.
  for (Seat& each : room.seats) each.ready = true;
  for (const Team* const side : sides) Tell(*side, TeamPush, Json::Of({{"mstate", 1}}));
  rooms.StartFight(room);
}

}  // namespace host
