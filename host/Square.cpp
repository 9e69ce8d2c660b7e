// Friends on the square see each other's steps and gestures, and call those who are elsewhere. What one says goes to
// those friends who are there, too.
#include "host/Friends.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Subject.h"

namespace host {

namespace {

struct Visitor {
  int64_t heardAt = 0, second = 0;  // unix milliseconds; the second that is counted
  int said = 0;                     // in it
};
std::map<int, Visitor> visitors;  // by role
constexpr int ByName = 70;
constexpr int64_t Second = 1000;

void ForgetWhoLeft() {
  constexpr int64_t Silence = 6 * Second;
  std::erase_if(visitors, [now = Now()](const auto& visitor) { return now - visitor.second.heardAt > Silence; });
}

void PassOn(Game& game, const Player& who, Json message) {
  constexpr int Most = 12;  // a second
  const int64_t now = Now();
  ForgetWhoLeft();
  Visitor& own = visitors[who.id];
  own.heardAt = now;
  if (std::exchange(own.second, now / Second) != now / Second) own.said = 0;
  if (++own.said > Most) return;
  message.Set("id", who.id);
  for (const int id : FriendsOf(who)) {
    const Player* const other = visitors.contains(id) ? game.host.state.ById(id) : nullptr;
    if (other && RelationOf(*other, who.id) == Relation::Friend) game.Push(id, ByName, message);
  }
}

double Within(const Json& number, double most) { return std::clamp(number.Number(), -most, most); }
Json ReadPlace(const Json& place) {
  constexpr double Square = 60;  // from its middle
  return Json::List({Within(place[0], Square), Within(place[1], Square), Within(place[2], Square)});
}

// Nobody waits for an answer to these.
const Answer steps("JoystickInfoMessage", [](Game& game, Link& link, const Json& request) {
  const Json& v = request["v"];
  PassOn(game, *link.player,
         Json::Of({{"tp", "JoystickInfoMessage"},
                   {"joy", std::clamp(request["joy"].Int(), 0, 3)},
                   {"v", Json::List({Within(v[0], 1), Within(v[1], 1)})},
                   {"place", ReadPlace(request["place"])}}));
});

const Answer gestures("JsonMessage", [](Game& game, Link& link, const Json& request) {
  constexpr size_t Longest = 64;
  const std::string content = request["contentString"].String();
  if (content.size() > Longest) return;
  PassOn(
      game, *link.player,
      Json::Of({{"tp", "JsonMessage"}, {"messageNumber", request["messageNumber"].Int()}, {"contentString", content}}));
});

// Whom one could call, and who is there already.
const Answer users("GetUsers", [](Game& game, Link& link, const Json&) {
  constexpr int Strolls = 2;
  ForgetWhoLeft();
  Json::Array people = OnlineFriendsOf(game, *link.player);
  for (Json& person : people)
    if (visitors.contains(person["id"].Int())) person.Set("fs", Strolls);
  link.Reply(Json::Of({{"succ", 1}, {"list", std::move(people)}}));
});

// He is asked to come, or hears it on the square. Neighbours always have time.
const Answer calls("SomeOneCallYou", [](Game& game, Link& link, const Json& request) {
  constexpr double ToThink = 1;
  const int own = link.player->id, role = request["id"].Int();
  const auto person = PersonOf(game, role);
  const Player* const other = game.host.state.ById(role);
  if (!person || RelationOf(*link.player, role) != Relation::Friend ||
      (other && RelationOf(*other, own) != Relation::Friend))
    return link.Refuse("你们还不是好友");
  if (!person->online) return link.Refuse("对方不在线");
  link.Done();
  if (!other)
    return game.host.After(
        ToThink, [&game, own, role] { game.Push(own, ByName, Json::Of({{"tp", "ACKMessage"}, {"id", role}})); });
  game.Push(role, ByName,
            Json::Of({{"tp", "SomeOneCallYou"},
                      {"id", own},
                      {"inviteid", own},
                      {"userName", link.player->info["name"]},
                      {"remotePoint", ReadPlace(request["remotePoint"])}}));
});

}  // namespace

}  // namespace host
