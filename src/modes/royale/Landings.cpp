/*
 * Gives a landing place to each team captain who has none. Choose first gathers the points that
 * are taken, then draws on places beside boxes, which PlacesBesideBoxes has tested and shuffled.
 * The outcome depends on the order of captains, boxes and places, so a change to any of these has
 * to reach all clients of a fight alike.
 */
#include "modes/royale/Landings.h"

#include <optional>
#include <random>

#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/nav/nav.h"
#include "engine/physics/physics.h"
#include "fight/hud/MapView.h"
#include "modes/royale/DtsItems.h"

namespace {

constexpr float Apart = 65, Beside = 3;  // metres: from other teams, from the box
constexpr Vec3 Sides[] = {{0, 0, -1}, {0, 0, 1}, {-1, 0, 0}, {1, 0, 0}};

// A team stands there, each of them a step from the middle, and walks on to everywhere else.
bool MayLand(Vec3 place) {
  constexpr float High = 100, Step = 1, Near = 10;
  const auto below = [](Vec3 point) { return Physics::Ray(point + Up * High, -Up, 2 * High); };
  for (const Vec3& side : Sides)
    if (!MapView::MayLand(below(place + side * Step))) return false;
  const Hit ground = below(place);
  // Where the navigation finds nothing within 10 metres of the origin, the test for a way there is
  // left out.
  const std::optional<Vec3> plaza = Nav::Sample(Vec3(0), Near);
  return MapView::MayLand(ground) && (!plaza || Nav::Reachable(ground.point, *plaza));
}

std::vector<Vec3> PlacesBesideBoxes() {
  std::vector<Vec3> places;
  for (const DTSMapItemData& box : DtsItems::Boxes(GameCache::RoomInfo->DtsItemPlan))
    for (const Vec3& side : Sides) {
      const Vec3 place = Vec3(box.MapPosition.x, 0, box.MapPosition.z) + side * Beside;
      if (!MayLand(place)) continue;
      places.push_back(place);
      break;
    }
  std::minstd_rand random(static_cast<uint32_t>(std::max(1, GameCache::RoomInfo->grid)));
  // Shuffled by hand, as std::shuffle may give another order with another standard library, and
  // clients would disagree.
  for (size_t i = places.size(); i > 1; --i) std::swap(places[i - 1], places[random() % i]);
  return places;
}

float NearestOf(const std::vector<Vec3>& taken, Vec3 place) {
  float nearest = std::numeric_limits<float>::max();
  for (const Vec3& other : taken) nearest = std::min(nearest, glm::distance(other, place));
  return nearest;
}

}  // namespace

void Landings::Choose() {
  const RoomInfo::Seats& captains = GameCache::RoomInfo->DtsCaptainUsers;
  std::vector<Vec3> taken;
  for (const RoomInfo::Seat& captain : captains)
    if (captain->isSignPoint && !captain->isRobot) taken.push_back(captain->SceneFlyPoint);
  // A robot loses its point if that lies less than 65 from one taken before, by a player or by an
  // earlier robot.
  for (const RoomInfo::Seat& captain : captains) {
    if (!captain->isSignPoint || !captain->isRobot) continue;
    if (NearestOf(taken, captain->SceneFlyPoint) < Apart)
      captain->isSignPoint = false;
    else
      taken.push_back(captain->SceneFlyPoint);
  }
  const std::vector<Vec3> places = PlacesBesideBoxes();
  if (places.empty()) return;
  for (const RoomInfo::Seat& captain : captains) {
    if (captain->isSignPoint) continue;
    // The first that is far enough, or the farthest.
    const auto free = [&](Vec3 place) { return std::min(Apart, NearestOf(taken, place)); };
    // The cap makes far places equal: distances of 40, 80 and 120 count as 40, 65 and 65, and
    // max_element takes the first of equals, the 80.
    captain->SceneFlyPoint = *std::ranges::max_element(places, {}, free);
    captain->isSignPoint = true;
    taken.push_back(captain->SceneFlyPoint);
  }
}
