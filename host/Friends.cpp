// Friends, blocked players, and the messages between those who want to be friends.
#include "host/Friends.h"

#include "engine/base/text.h"
#include "host/Camp.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Purse.h"
#include "host/Subject.h"

namespace host {

namespace {

// Requests come under Friends with a second number for each kind. Pushes go out under Changed,
// where UnreadMessages tells the client that only the red mark is meant.
constexpr int Friends = 53, Changed = 54, UnreadMessages = 3;
constexpr int Question = 0, Notice = 1;  // kinds of messages
constexpr size_t MostFriends = 100, MostMessages = 30;
constexpr double Thinks = 5;  // seconds that a neighbour takes to agree

// In Player::more: {"friends":{"1002":1},"messages":[...],"message":LAST,"messagesSeen":LAST}
Json Relations(const Player& player) { return player.more.Has("friends") ? player.more["friends"] : Json::Of({}); }

// Both sides change apart from each other: a neighbour has only one.
void Relate(Game& game, Player& player, int other, Relation relation) {
  Purse purse(game, player);
  Json relations = Relations(player);
  // Only friends and blocked players are stored. Any other relation removes the entry, and
  // RelationOf reads a missing entry as Stranger.
  const bool kept = relation == Relation::Friend || relation == Relation::Blocked;
  if (kept)
    relations.Set(std::to_string(other), static_cast<int>(relation));
  else
    relations.Remove(std::to_string(other));
  player.more.Set("friends", relations);
  // The client is told the relation that was asked for, even Over, which leaves no entry behind.
  if (const auto person = PersonOf(game, other)) purse.Push(Changed, Entry(*person, relation));
  // Counted after the entry is stored, so the new friend is among them.
  if (relation == Relation::Friend) purse.Best("friendNum", {}, static_cast<int>(FriendsOf(player).size()));
  purse.Keep();
}

// Puts a message into the player's box, saves it and lights his red mark.
void Write(Game& game, Player& player, const Person& from, int kind, const std::string& text) {
  Json::Array messages = player.more["messages"].Items();
  // A new question replaces the older one from the same person, so repeated asking can't push out
  // the other messages. Notices are all kept.
  if (kind == Question)
    std::erase_if(messages, [&](const Json& old) { return old["id"].Int() == from.id && old["logtp"].Int() == kind; });
  // With 30 held, the oldest goes and the new one makes 30 again.
  if (messages.size() >= MostMessages) messages.erase(messages.begin());
  // Numbers only rise and aren't given again when messages are forgotten. The comparison with
  // "messagesSeen" depends on that.
  const int number = player.more["message"].Int() + 1;
  messages.push_back(Json::Of({{"id", from.id},
                               {"status", 0},
                               {"con", text},
                               {"time", TimeText(Now() / 1000)},
                               {"logid", number},
                               {"logtp", kind},
                               {"info", from.Info()},
                               {"equip", from.equips}}));
  player.more.Set("message", number);
  player.more.Set("messages", std::move(messages));
  game.host.state.Save(player);
  game.Push(player.id, Changed, Json::Of({{"tp", UnreadMessages}, {"red", 1}}));
}

// False when there was no such message.
bool Forget(Game& game, Player& player, int number) {
  Json::Array messages = player.more["messages"].Items();
  if (!std::erase_if(messages, [number](const Json& one) { return one["logid"].Int() == number; })) return false;
  player.more.Set("messages", std::move(messages));
  game.host.state.Save(player);
  return true;
}

// The other side changes only if it is a player: for a neighbour ById finds nobody.
void Befriend(Game& game, Player& player, int other) {
  Relate(game, player, other, Relation::Friend);
  if (Player* const friendly = game.host.state.ById(other)) Relate(game, *friendly, player.id, Relation::Friend);
}

// Asks somebody to be a friend. A player gets a question and decides by "agree" or "refuse"; a
// neighbour agrees by himself after a few seconds.
const Answer add(Friends, 1, [](Game& game, Link& link, const Json& request) {
  const int other = request["id"].Int(), own = link.player->id;
  const auto person = PersonOf(game, other);
  if (!person || other <= 0 || other == own) return link.Refuse("查无此人");
  if (RelationOf(*link.player, other) == Relation::Friend) return link.Refuse("你们已经是好友了");
  if (FriendsOf(*link.player).size() >= MostFriends) return link.Refuse("好友已满");
  Purse purse(game, *link.player);
  // The asking is what counts here, whether or not a friendship comes of it.
  purse.Count("addfriend");
  purse.Count("invitefriend");
  purse.Keep();
  link.Done();
  Player* const player = game.host.state.ById(other);
  if (!player) {
    // The ids are kept rather than the player, who is looked up again when the time is over. If he
    // has blocked the neighbour or become his friend meanwhile, he is no Stranger and nothing
    // happens.
    return game.host.After(Thinks, [&game, own, other] {
      if (Player* const asker = game.host.state.ById(own); RelationOf(*asker, other) == Relation::Stranger)
        Befriend(game, *asker, other);
    });
  }
  // He has been answered as usual by now, so he can't tell that he is blocked.
  if (RelationOf(*player, own) == Relation::Blocked) return;  // he isn't told
  const Person asker = PersonOf(*link.player);
  Write(game, *player, asker, Question, asker.name + "想加你为好友");
});

const Answer remove(Friends, 2, [](Game& game, Link& link, const Json& request) {
  const int other = request["id"].Int();
  // Read before Relate, which removes the entry. The other side is touched only if they were
  // friends, so lifting a block leaves alone whatever the other one has stored about this player.
  const bool friends = RelationOf(*link.player, other) == Relation::Friend;
  Relate(game, *link.player, other, Relation::Over);
  link.Done();
  if (Player* const player = friends ? game.host.state.ById(other) : nullptr)
    Relate(game, *player, link.player->id, Relation::Over);
});

const Answer block(Friends, 3, [](Game& game, Link& link, const Json& request) {
  const int other = request["id"].Int();
  if (!PersonOf(game, other) || other <= 0 || other == link.player->id) return link.Refuse("查无此人");
  // Must be read before the block overwrites it. A former friend loses the friendship on his side
  // too, but learns only that it is over.
  const bool friends = RelationOf(*link.player, other) == Relation::Friend;
  Relate(game, *link.player, other, Relation::Blocked);
  link.Done();
  if (Player* const player = friends ? game.host.state.ById(other) : nullptr)
    Relate(game, *player, link.player->id, Relation::Over);
});

const Answer list(Friends, 4, [](Game& game, Link& link, const Json&) {
  link.Reply(Json::Of({{"succ", 1}, {"list", PeopleOf(game, *link.player)}}));
});

// Offers at most 12 strangers, either by a part of the name or as a changing choice.
const Answer find(Friends, 5, [](Game& game, Link& link, const Json& request) {
  constexpr int ByName = 1;
  constexpr size_t Most = 12;
  const bool byName = request["stp"].Int() == ByName;
  const std::string name = request["sname"].String();
  std::vector<Person> people(Neighbours().begin(), Neighbours().end());
  // The start moves on by one each minute: in minute 49 it is 49 % 24 = 1, the second neighbour.
  // The list needs at least 23 neighbours for this.
  if (!byName) std::ranges::rotate(people, people.begin() + static_cast<int>(Now() / 60000 % 24));  // others each time
  for (const auto& [account, player] : game.host.state.All())
    if (player->info["sex"].Int()) people.insert(people.begin(), PersonOf(*player));
  Json found = Json::List({});
  for (const Person& person : people) {
    if (found.Size() == Most) break;
    const Relation relation = RelationOf(*link.player, person.id);
    // Friends and blocked players are left out, as is he himself.
    if (person.id == link.player->id || relation != Relation::Stranger) continue;
    // Both names are lowered, so the case of letters doesn't matter.
    if (!byName || Contains(Lower(person.name), Lower(name))) found.Add(Entry(person, relation));
  }
  link.Reply(Json::Of({{"succ", 1}, {"list", found}}));
});

const Answer messages(Friends, 6, [](Game& game, Link& link, const Json&) {
  Json::Array newest = link.player->more["messages"].Items();
  // All are marked as seen by the number of the last one, which puts out the mark that "unread"
  // pushes at the next login.
  link.player->more.Set("messagesSeen", link.player->more["message"].Int());
  game.host.state.Save(*link.player);
  // They are stored with the oldest first and shown with the newest first.
  std::ranges::reverse(newest);
  link.Reply(Json::Of({{"succ", 1}, {"list", std::move(newest)}}));
});

const Answer online(Friends, 7, [](Game& game, Link& link, const Json&) {
  link.Reply(Json::Of({{"succ", 1}, {"list", OnlineFriendsOf(game, *link.player)}}));
});

const Answer agree(Friends, 9, [](Game& game, Link& link, const Json& request) {
  const int other = request["id"].Int();
  const Json::Array known = link.player->more["messages"].Items();
  // Sender, number and kind must all match a message that he holds. Without this a client could
  // make a friend of somebody who never asked, or agree to a mere notice.
  const bool asked = std::ranges::any_of(known, [&](const Json& one) {
    return one["id"].Int() == other && one["logid"] == request["logid"] && one["logtp"].Int() == Question;
  });
  // The question is taken out as it is used, so agreeing twice is refused the second time.
  if (!asked || !Forget(game, *link.player, request["logid"].Int())) return link.Refuse("这条申请已经失效");
  if (FriendsOf(*link.player).size() >= MostFriends) return link.Refuse("好友已满");
  link.Done();
  Befriend(game, *link.player, other);
});

const Answer refuse(Friends, 10, [](Game& game, Link& link, const Json& request) {
  // A second refusal of the same message finds nothing and ends here, so no second notice is
  // written.
  if (!Forget(game, *link.player, request["logid"].Int())) return link.Refuse("这条申请已经失效");
  link.Done();
  const Person own = PersonOf(*link.player);
  // A neighbour has no box of messages, and for him ById gives nobody.
  if (Player* const asker = game.host.state.ById(request["id"].Int()))
    Write(game, *asker, own, Notice, own.name + "拒绝了你的好友申请");
});

// Answers the same whether or not the message was still there.
const Answer forget(Friends, 11, [](Game& game, Link& link, const Json& request) {
  Forget(game, *link.player, request["logid"].Int());
  link.Done();
});

// Looks for friends among the seats of his room, on whichever side they fight. With two friends
// there, "friendIntimacy" is counted once for each of them, but "friendFight" just once.
const AfterFight fought([](Purse& purse, const FightReport& report) {
  const Room* const room = purse.game.rooms.Of(purse.player.id);
  if (!room) return;
  bool withFriend = false;
  for (const Seat& seat : room->seats) {
    const int role = RoleInSeat(seat.gid);
    if (RelationOf(purse.player, role) != Relation::Friend) continue;
    withFriend = true;
    purse.Count("friendIntimacy", std::to_string(role));
  }
  if (!withFriend) return;
  purse.CountStyle("friendFight", report.style);
  if (report.won) purse.CountStyle("friendWin", report.style);
});

// Tells the client at login whether a message has a higher number than the last one seen. The mark
// is pushed as 0 too, when nothing waits.
const AtLogin unread([](Game&, Link& link) {
  const Json& more = link.player->more;
  const bool waits = std::ranges::any_of(
      more["messages"], [&](const Json& message) { return message["logid"].Int() > more["messagesSeen"].Int(); });
  link.Push(Changed, Json::Of({{"tp", UnreadMessages}, {"red", waits ? 1 : 0}}));
});

}  // namespace

Relation RelationOf(const Player& player, int other) {
  // The default given to Int makes everybody without an entry a Stranger.
  return static_cast<Relation>(player.more["friends"][std::to_string(other)].Int(static_cast<int>(Relation::Stranger)));
}

// Blocked players are in this list as well, told apart by their status. Ids that no longer belong
// to anybody are skipped.
Json PeopleOf(Game& game, const Player& player) {
  Json people = Json::List({});
  for (const auto& [id, relation] : player.more["friends"].Members())
    if (const auto person = PersonOf(game, ToInt(id)))
      people.Add(Entry(*person, static_cast<Relation>(relation.Int())));
  return people;
}

std::vector<int> FriendsOf(const Player& player) {
  std::vector<int> friends;
  for (const auto& [id, relation] : player.more["friends"].Members())
    if (relation.Int() == static_cast<int>(Relation::Friend)) friends.push_back(ToInt(id));
  return friends;
}

Json::Array OnlineFriendsOf(Game& game, const Player& player) {
  Json::Array people;
  // Copied into a list of its own because the next step reorders it. The partition is stable, so
  // players and neighbours each keep their order.
  std::vector<int> friends = FriendsOf(player);
  // Who wants to play with somebody needn't look for him among the neighbours.
  std::ranges::stable_partition(friends, [&game](int id) { return game.host.state.ById(id); });
  for (const int id : friends) {
    const auto person = PersonOf(game, id);
    if (!person || !person->online) continue;
    const Room* const room = game.rooms.Of(id);
    const Team* const team = game.teams.Of(id);
    Json entry = Entry(*person, Relation::Friend);
    // Tells whether his room is fighting just now, not merely that he is in a room.
    entry.Set("fs", room && room->fighting ? 1 : 0);
    entry.Set("camp", CampOf(game, id));
    // Only a ranked team is shown; for any other the number is 0.
    entry.Set("team", team && team->IsRanked() ? team->id : 0);
    people.push_back(std::move(entry));
  }
  return people;
}

// The one form of a person for lists, searches and pushes. The relation is that of the player who
// gets it, not of the person shown.
Json Entry(const Person& person, Relation relation) {
  return Json::Of({{"id", person.id},
                   {"info", person.Info()},
                   {"equip", person.equips},
                   {"title", person.title},
                   {"status", static_cast<int>(relation)}});
}

}  // namespace host
