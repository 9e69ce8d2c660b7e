// The best players by level and by rank step.
#include "host/Game.h"
#include "host/Link.h"
#include "host/Neighbours.h"
#include "host/Subject.h"

namespace host {

namespace {

constexpr int Rank = 16;
constexpr size_t Listed = 50;

// First decides and Second breaks ties, so one body serves both lists: for levels, level 10 at
// step 3 comes before level 10 at step 2.
template <int Person::* First, int Person::* Second>
void Answering(Game& game, Link& link, const Json&) {
  std::vector<Person> people(Neighbours().begin(), Neighbours().end());
  // A player whose sex is 0 is left out; neighbours are not asked.
  for (const auto& [account, player] : game.host.state.All())
    if (player->info["sex"].Int()) people.push_back(PersonOf(*player));
  // Whoever is equal in both keeps his order, neighbours before players.
  std::ranges::stable_sort(people, std::greater(),
                           [](const Person& one) { return std::pair(one.*First, one.*Second); });
  Json list = Json::List({});
  for (size_t i = 0; i < people.size(); ++i) {
    // The asking player is added even behind the fiftieth place, then with rank 0; others there
    // are left out.
    const bool isOwn = people[i].id == link.player->id, isListed = i < Listed;
    if (isListed || isOwn)
      list.Add(Json::Of({{"roleId", people[i].id},
                         {"rank", isListed ? static_cast<int>(i) + 1 : 0},
                         {"info", people[i].Info()},
                         {"equip", people[i].equips}}));
  }
  link.Reply(Json::Of({{"succ", 1}, {"list", list}}));
}

const Answer levels(Rank, 1, Answering<&Person::level, &Person::step>),
    steps(Rank, 2, Answering<&Person::step, &Person::level>);

}  // namespace

}  // namespace host
