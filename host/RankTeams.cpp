// Teams for rank battles, by the names that the older window and lessons use. They are the same teams as all others.
#include "host/Game.h"
#include "host/Link.h"
#include "host/Subject.h"

namespace host {

namespace {

constexpr int CreateTeam = 1, LeaveTeam = 3, RankStyle = 6;

const Answer create("CreatRankTeam", [](Game& game, Link& link, const Json& request) {
  constexpr int Alone = 1, Together = 2;
  const int kind = request["tp"].Int() == 1 ? Alone : Together;
  game.teams.Handle(link, Json::Of({{"tp", CreateTeam}, {"ttp", kind}, {"model", RankStyle}}));
});

const Answer leave("LeaveRankTeam",
                   [](Game& game, Link& link, const Json&) { game.teams.Handle(link, Json::Of({{"tp", LeaveTeam}})); });

}  // namespace

}  // namespace host
