// Friends on the square see each other's steps and gestures. What one says goes to those friends who are there, too.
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

void PassOn(Game& game, const Player& who, Json message) {
  constexpr int ByName = 70, Most = 12;  // a second
  constexpr int64_t Second = 1000, Silence = 6 * Second;
  const int64_t now = Now();
  std::erase_if(visitors, [now](const auto& visitor) { return now - visitor.second.heardAt > Silence; });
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

// Nobody waits for an answer to these.
const Answer steps("JoystickInfoMessage", [](Game& game, Link& link, const Json& request) {
  constexpr double Square = 60;  // from its middle
  const Json &v = request["v"], &place = request["place"];
  PassOn(game, *link.player,
         Json::Of(
             {{"tp", "JoystickInfoMessage"},
              {"joy", std::clamp(request["joy"].Int(), 0, 3)},
              {"v", Json::List({Within(v[0], 1), Within(v[1], 1)})},
              {"place", Json::List({Within(place[0], Square), Within(place[1], Square), Within(place[2], Square)})}}));
});

const Answer gestures("JsonMessage", [](Game& game, Link& link, const Json& request) {
  constexpr size_t Longest = 64;
  const std::string content = request["contentString"].String();
  if (content.size() > Longest) return;
  PassOn(
      game, *link.player,
      Json::Of({{"tp", "JsonMessage"}, {"messageNumber", request["messageNumber"].Int()}, {"contentString", content}}));
});

}  // namespace

}  // namespace host
