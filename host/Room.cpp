/*
 * Works out from a room's style and seats what others need to know before they change it: who sits
 * where, how many fit in and which place comes next. Odd places are one side and even ones the
 * other, and the counting of sides rests on that. Maps are picked here by style as well, with 0
 * when the tables have none.
 */
#include "host/Room.h"

#include <algorithm>

#include "data/GameCache.h"
#include "data/MapRows.h"
#include "engine/base/random.h"

namespace host {

namespace {
bool Is(int style, FightStyle one) { return style == static_cast<int>(one); }
}  // namespace

bool IsBrawl(int style) { return Is(style, FightStyle::限时击败) || Is(style, FightStyle::目标击败); }

int FirstMap(int style) {
  const auto map = std::ranges::find_if(GameCache::Map,
                                        [style](const GameMap& row) { return row.Type == style && row.MapSID == 1; });
  return map == GameCache::Map.end() ? 0 : map->ID;
}

int AnyMap(int style) {
  std::vector<int> maps;
  for (const GameMap& map : GameCache::Map)
    if (map.Type == style && map.MapSID > 0) maps.push_back(map.ID);
  return maps.empty() ? 0 : maps[static_cast<size_t>(Random::Range(0, static_cast<int>(maps.size())))];
}

Seat* Room::SeatOf(int gid) {
  const auto seat = std::ranges::find(seats, gid, &Seat::gid);
  // Points into seats, so it holds only until somebody sits down or leaves.
  return seat == seats.end() ? nullptr : &*seat;
}

bool Room::IsLevel() const {
  return Is(style, FightStyle::闯关) || Is(style, FightStyle::自制地图多人关卡) ||
         Is(style, FightStyle::自制地图单人关卡);
}

// Nobody stands on the other side: levels are passed together, and opponents of squads and teams come later.
bool Room::IsOneSide() const { return IsLevel() || match == Match::Team || (kind == Squads && !fighting); }

// Who is alone with robots fights on his own device, and neighbours' fights are only told of.
bool Room::CanBeWatched() const { return fighting && !gathers && served && password.empty(); }

int Room::People() const {
  return static_cast<int>(std::ranges::count_if(seats, [](const Seat& seat) { return seat.gid > 0; }));
}

bool Room::IsFree(int loc) const {
  return std::ranges::none_of(seats, [loc](const Seat& seat) { return seat.loc == loc; });
}

int Room::Places() const { return IsBrawl(style) ? 6 : Is(style, FightStyle::自制地图单人关卡) ? 1 : 8; }

// One side has the odd places, so the half is rounded up: 4 of 8, 3 of 6, and 1 where there is a
// single place.
int Room::Most() const { return IsOneSide() ? (Places() + 1) / 2 : Places(); }

int Room::FreeSeat() const {
  int left = 0;
  for (const Seat& seat : seats) left += seat.loc % 2;
  const int right = static_cast<int>(seats.size()) - left;
  // Equal sides begin with the odd one. With 1, 2 and 3 taken, the left has two and the right one,
  // so 4 is next. In a one-sided room both rounds go over odd places, and an even one is never
  // given.
  const int first = left <= right || IsOneSide() ? 1 : 2;
  for (const int side : {first, IsOneSide() ? first : 3 - first})
    for (int loc = side; loc <= Places(); loc += 2)
      if (IsFree(loc)) return loc;
  return 0;
}

}  // namespace host
