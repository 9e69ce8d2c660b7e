// Friends who are there, for windows that ask by name, and the ways to them in rank teams.
#include "data/Outfit.h"
#include "host/Friends.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Subject.h"

namespace host {

namespace {

constexpr int JoinTeam = 2, InviteSomebody = 7;  // of Teams

// A fight goes before a team: with fs 1 and team 3 the state is 1, with fs 0 and team 3 it is 2,
// and grid tells the 3 both times.
const Answer friends("InviteFriend", [](Game& game, Link& link, const Json&) {
  constexpr int Idle = 0, Fights = 1, InTeam = 2;
  Json list = Json::List({});
  for (const Json& entry : OnlineFriendsOf(game, *link.player)) {
    // A friend of whom PersonOf finds nothing is still listed, with the blank values of Person.
    const Person person = PersonOf(game, entry["id"].Int()).value_or(Person());
    const UserEquipeds worn = UserEquipeds::GetUserEquipeds(person.equips);
    const int team = entry["team"].Int();
    list.Add(Json::Of({{"uid", person.id},
                       {"name", person.name},
                       {"step", person.step},
                       {"state", entry["fs"].Int() ? Fights
                                 : team            ? InTeam
                                                   : Idle},
                       {"grid", team},
                       {"sex", person.sex},
                       {"tire", worn.TireID},
                       {"cloth", worn.ClothID},
                       {"cc", person.color},
                       {"ec", person.eyeColor}}));
  }
  link.Reply(Json::Of({{"succ", 1}, {"cfs", list}}));
});

// Turned into a request as Teams takes it, with cfid under "iid". A Reply to it still carries the
// command and tp that the client sent, as the link noted those before.
const Answer invite("InviteJoinGameRoom", [](Game& game, Link& link, const Json& request) {
  game.teams.Handle(link, Json::Of({{"tp", InviteSomebody}, {"iid", request["cfid"]}}));
});

const Answer follow("JoinRankTeam", [](Game& game, Link& link, const Json& request) {
  game.teams.Handle(link, Json::Of({{"tp", JoinTeam}, {"tid", request["rrid"]}}));
});

}  // namespace

}  // namespace host
